// Finds the controller and the scene of a game's screen, by the ids of the game and the screen.
// Both register themselves next to their own code. If a game doesn't have its own, the shared one
// is used.
//   REGISTER_CONTROLLER(100, VQSceneDef::ID_PLAY, KelporaPlaySceneController);
//   REGISTER_SCENE(100, VQSceneDef::ID_MATCH_SELECT, KelporaMatchSelectScene);
#pragma once

#include <functional>

#include "module/sdk/scenestack/SceneBase.h"
#include "module/sdk/scenestack/SceneController.h"

struct SceneMakers {
  std::function<Ref<SceneController>(const Value& params)> makeController;
  std::function<Ref<SceneBase>(SceneController& controller)> makeScene;
};

struct SceneRegistry {
  static constexpr int kAllGames = 0;  // in place of a game's id

  static bool add(int gameId, int sceneId, const SceneMakers& makers);  // one of them, or both
  static SceneMakers find(int gameId, int sceneId);
};

#define REGISTER_CONTROLLER(gameId, sceneId, Class)                                    \
  static const bool registered##Class =                                                \
      SceneRegistry::add(gameId, sceneId, {.makeController = [](const Value& params) { \
                           return Ref<SceneController>(make<Class>(params));           \
                         }})
#define REGISTER_SCENE(gameId, sceneId, Class)                                            \
  static const bool registered##Class =                                                   \
      SceneRegistry::add(gameId, sceneId, {.makeScene = [](SceneController& controller) { \
                           return Ref<SceneBase>(make<Class>(controller));                \
                         }})
