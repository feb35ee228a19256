#include "module/sdk/scenestack/SceneRegistry.h"

#include <map>

namespace {

std::map<std::pair<int, int>, SceneParts>& all() {
  static std::map<std::pair<int, int>, SceneParts> parts;
  return parts;
}

// The parts of the first, with those of the second if the first doesn't have them.
SceneParts joined(const SceneParts& first, const SceneParts& second) {
  return {.controller = first.controller ? first.controller : second.controller,
          .scene = first.scene ? first.scene : second.scene};
}

}  // namespace

bool SceneRegistry::add(int packageId, int sceneId, const SceneParts& parts) {
  SceneParts& known = all()[{packageId, sceneId}];
  known = joined(known, parts);
  return true;
}

SceneParts SceneRegistry::find(int packageId, int sceneId) {
  return joined(all()[{packageId, sceneId}], all()[{kShared, sceneId}]);
}
