// The base of every game's screens. The game lives as long as any of them.
#pragma once

#include "module/game/GameApp.h"
#include "module/sdk/scenestack/SceneController.h"

class VQGameSceneController : public SceneController {
 public:
  using SceneController::SceneController;

 protected:
  GameApp& game() const { return *game_; }

 private:
  const Ref<GameApp> game_{&GameApp::current()};
};
