/*
 * Keeps the functions that make controllers and scenes in one map, by game and screen, and fills
 * gaps from the entry for all games.
 */
#include "module/sdk/scenestack/SceneRegistry.h"

#include <map>

namespace {

std::map<std::pair<int, int>, SceneMakers>& registry() {
  // Created on first use, since add() runs while static variables of other files are initialized.
  static std::map<std::pair<int, int>, SceneMakers> scenes;
  return scenes;
}

// The functions in `makers`. One that is missing there is taken from `fallback`.
SceneMakers withFallback(const SceneMakers& makers, const SceneMakers& fallback) {
  return {.makeController = makers.makeController ? makers.makeController : fallback.makeController,
          .makeScene = makers.makeScene ? makers.makeScene : fallback.makeScene};
}

}  // namespace

bool SceneRegistry::add(int gameId, int sceneId, const SceneMakers& makers) {
  SceneMakers& registeredMakers = registry()[{gameId, sceneId}];
  // A function that is already registered stays, and the new ones only fill gaps.
  registeredMakers = withFallback(registeredMakers, makers);
  return true;
}

SceneMakers SceneRegistry::find(int gameId, int sceneId) {
  return withFallback(registry()[{gameId, sceneId}], registry()[{kAllGames, sceneId}]);
}
