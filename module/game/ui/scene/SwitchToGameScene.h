// The loading screen of a game: a picture and a progress bar. A game can have its own picture.
#pragma once

#include "module/sdk/scenestack/SceneBase.h"

class SwitchToGameScene : public SceneBase {
 public:
  using SceneBase::SceneBase;

  void initView() override;
  void updateProgress(int percent);
};
