// A room's scene: nobody's screen goes dark while he watches his fish.
#pragma once

#include "module/sdk/scenestack/SceneBase.h"

class PlayScene : public SceneBase {
 public:
  explicit PlayScene(SceneController& controller) : SceneBase(controller) { screenAlwaysOn = true; }
};
