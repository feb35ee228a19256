// The way into a game: while a bar fills, the server is asked for what the player owns there. Then
// follows the room that the player was in before, or else the choice of one.
#pragma once

#include "module/game/controller/RetryTimer.h"
#include "module/game/ui/controller/VQGameSceneController.h"

class SwitchToGameSceneController : public VQGameSceneController {
 public:
  explicit SwitchToGameSceneController(const Value& params);

  void onSceneEnter() override;
  void onSceneEnterFinish() override { askForGrows(); }
  void onBackPressed() override {}  // there is no way back from here
  void handleMsg(const Message& message) override;

 protected:
  virtual void toNextScene();

 private:
  void askForGrows();
  void showProgress(int percent);

  int percent_ = 0;
  bool next_ = false;
  RetryTimer patience_;
};
