// The base class for the controllers of a game's screens. The game is kept open while any of them
// exists. The game's own music plays on all screens but the room and the loading screen.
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
