// The controller of a game's loading screen. It requests what the player owns in this game. Then it
// enters MainController::roomAfterLoading, or shows the room selection.
#pragma once

#include "module/game/controller/RetryTimer.h"
#include "module/game/ui/controller/VQGameSceneController.h"

class SwitchToGameSceneController : public VQGameSceneController {
 public:
  explicit SwitchToGameSceneController(const Value& params);

  void onSceneEnter() override;
  void onSceneEnterFinish() override { requestItemCounts(); }
  void onBackPressed() override {}  // the back key does nothing here
  void handleMsg(const Message& message) override;

 protected:
  virtual void toNextScene();

 private:
  void requestItemCounts();
  void showProgress(int percent);

  int percent_ = 0;
  bool isNextSceneShown_ = false;
  RetryTimer retryTimer_;
};
