// The base of every game's screens. The game lives as long as any of them, and its own music plays
// wherever one neither plays nor only passes by.
#pragma once

#include "module/game/GameApp.h"
#include "module/sdk/scenestack/SceneController.h"

class VQGameSceneController : public SceneController {
 public:
  using SceneController::SceneController;

  void onResume() override;

 protected:
  GameApp& game() const { return *game_; }

 private:
  const Ref<GameApp> game_{&GameApp::current()};
};
