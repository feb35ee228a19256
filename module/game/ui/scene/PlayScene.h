// The scene of a room. It keeps the display on, even if the player doesn't touch it.
#pragma once

#include "module/sdk/scenestack/SceneBase.h"

class PlayScene : public SceneBase {
 public:
  explicit PlayScene(SceneController& controller) : SceneBase(controller) {
    isScreenAlwaysOn = true;
  }
};
