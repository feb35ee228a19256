// Finds the controller and the scene of a game's screen, by the ids of the game and the screen.
// Both register themselves next to their own code. If a game doesn't have its own, the shared one
// is used.
//   REGISTER_CONTROLLER(100, VQSceneDef::ID_PLAY, KelporaPlaySceneController);
//   REGISTER_SCENE(100, VQSceneDef::ID_MATCH_SELECT, KelporaMatchSelectScene);
#pragma once

#include <functional>

#include "module/sdk/scenestack/SceneBase.h"
#include "module/sdk/scenestack/SceneController.h"

struct SceneParts {
  std::function<Ref<SceneController>(const Value& params)> controller;
  std::function<Ref<SceneBase>(SceneController& controller)> scene;
};

struct SceneRegistry {
  static constexpr int kShared = 0;  // in place of a game's id

  static bool add(int packageId, int sceneId, const SceneParts& parts);  // one of them, or both
  static SceneParts find(int packageId, int sceneId);
};

#define REGISTER_CONTROLLER(packageId, sceneId, Class)                                \
  static const bool registered##Class =                                               \
      SceneRegistry::add(packageId, sceneId, {.controller = [](const Value& params) { \
                           return Ref<SceneController>(make<Class>(params));          \
                         }})
#define REGISTER_SCENE(packageId, sceneId, Class)                                        \
  static const bool registered##Class =                                                  \
      SceneRegistry::add(packageId, sceneId, {.scene = [](SceneController& controller) { \
                           return Ref<SceneBase>(make<Class>(controller));               \
                         }})
