#include "module/game/ui/controller/PlaySceneController.h"

#include "module/game/controller/RoomEntry.h"
#include "module/game/sound/SoundManager.h"
#include "module/game/ui/view/ErrorExitView.h"
#include "module/game/ui/view/RoundWaitView.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/scenestack/SceneBase.h"

PlaySceneController::PlaySceneController(const Value& params)
    : VQGameSceneController(params),
      gameId(int(params["gameId"].toInt())),
      zoneId(int(params["zoneId"].toInt())) {
  roomEntry().returned.connect(this, [this] {
    retryTimer_.stop();  // a request over the old connection gets no reply
    if (isInPlayView()) onReconnected();
    verify(true);
  });
}

void PlaySceneController::exitMatch() { roomEntry().leave(); }

void PlaySceneController::onDestory() { soundManager().stopBg(); }

void PlaySceneController::onBackPressed() {
  if (view_) view_->onBackPressed();
}

void PlaySceneController::handleMsg(const Message& message) {
  if (view_) view_->handleMsg(message);
}

// --- Entering the room ---

void PlaySceneController::onSceneEnter() {
  constexpr double kLoadingDelay = 0.8;
  recover();
  steps_ = load();
  doneSteps_ = 0;
  const double delay = steps_.empty() ? 0 : kLoadingDelay;
  getScene()->performWithDelay([this] { loadNext(); }, delay);
}

void PlaySceneController::loadNext() {
  if (doneSteps_ < steps_.size()) {
    guarded(steps_[doneSteps_++]);
    if (view_) view_->showProgress(int(doneSteps_ * 100 / steps_.size()));
    return void(getScene()->performWithDelay([this] { loadNext(); }, 0));
  }
  steps_.clear();
  isLoaded_ = true;
  verify(false);
}

// Does nothing until the room is loaded and the player is in it (after a reconnection: again). Both
// call this when they are done, so the last of them sends the request.
void PlaySceneController::verify(bool reconnection) {
  if (!isLoaded_ || !roomEntry().isInRoom() || retryTimer_.isRunning()) return;
  Value record{{"gameId", gameId}, {"zoneId", zoneId}};
  if (reconnection) record.set("reconnection", true);
  retryTimer_.start(
      [this, record] {
        if (!roomEntry().isInRoom()) return;
        cmd("enter_game_verify", record, this,
            [this](const Value& reply) { handleVerifyReply(reply); });
      },
      [] {
        if (roomEntry().isInRoom()) roomEntry().leaveNow(RoomEntry::kBusy);
      });
}

void PlaySceneController::handleVerifyReply(const Value& reply) {
  if (!isLoaded_) return;  // another screen was opened meanwhile
  retryTimer_.stop();
  if (isRefused(reply)) return roomEntry().leaveNow(reply["failMsg"].toText());
  transferView(MATCH_VIEW_PLAY);
  onRoomEntered(std::exchange(wasEntered_, true));
}

// The views are deleted with their scene.
void PlaySceneController::onPause() {
  view_ = playView_ = nullptr;
  isLoaded_ = false;
  retryTimer_.stop();
}

// --- The views of the room ---

Ref<VQMatchView> PlaySceneController::getMatchView(int viewId) {
  if (viewId == MATCH_VIEW_ROUND_WAIT) return make<RoundWaitView>(*this);
  if (viewId == MATCH_VIEW_ERROR_EXIT) return make<ErrorExitView>(*this);
  return {};
}

void PlaySceneController::transferView(int viewId) {
  if (view_ && viewId == viewId_) {
    view_->setVisible(true);
    return view_->refreshView();
  }
  const bool isKept = viewId == MATCH_VIEW_PLAY && playView_;
  const Ref<VQMatchView> nextView = isKept ? playView_ : getMatchView(viewId);
  if (!nextView) return;
  if (view_ && view_ == playView_)
    view_->setVisible(false);
  else if (view_)
    view_->removeFromParent();
  view_ = nextView;
  viewId_ = viewId;
  if (viewId == MATCH_VIEW_PLAY) playView_ = nextView;
  if (!isKept) return void(getScene()->getRootView().addView(nextView));
  nextView->setVisible(true);
  nextView->refreshView();
}

void PlaySceneController::renewPlayView() {
  if (!playView_) return;
  const bool wasShown = isInPlayView();
  playView_->removeFromParent();
  playView_ = nullptr;
  if (!wasShown) return;
  view_ = nullptr;
  transferView(MATCH_VIEW_PLAY);
}
