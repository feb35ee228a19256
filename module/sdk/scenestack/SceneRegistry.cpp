#include "module/sdk/scenestack/SceneRegistry.h"

#include <map>

namespace {

std::map<std::pair<int, int>, SceneParts>& registry() {
  static std::map<std::pair<int, int>, SceneParts> scenes;
  return scenes;
}

// The parts of the first, with those of the second if the first doesn't have them.
SceneParts joined(const SceneParts& first, const SceneParts& second) {
  return {.controller = first.controller ? first.controller : second.controller,
          .scene = first.scene ? first.scene : second.scene};
}

}  // namespace

bool SceneRegistry::add(int packageId, int sceneId, const SceneParts& parts) {
  SceneParts& registered = registry()[{packageId, sceneId}];
  registered = joined(registered, parts);
  return true;
}

SceneParts SceneRegistry::find(int packageId, int sceneId) {
  return joined(registry()[{packageId, sceneId}], registry()[{kShared, sceneId}]);
}
