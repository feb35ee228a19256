// A picture, a bar and its percentage while a game is entered. A game may bring its own picture.
#pragma once

#include "module/sdk/scenestack/SceneBase.h"

class SwitchToGameScene : public SceneBase {
 public:
  using SceneBase::SceneBase;

  void initView() override;
  void updateProgress(int percent);
};
