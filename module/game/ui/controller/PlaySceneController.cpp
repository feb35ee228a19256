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
  constexpr double kPictureFirst = 0.8;
  recover();
  steps_ = load();
  done_ = 0;
  const double wait = steps_.empty() ? 0 : kPictureFirst;
  getScene()->performWithDelay([this] { loadNext(); }, wait);
}

void PlaySceneController::loadNext() {
  if (done_ < steps_.size()) {
    guarded(steps_[done_++]);
    if (view_) view_->showProgress(int(done_ * 100 / steps_.size()));
    return void(getScene()->performWithDelay([this] { loadNext(); }, 0));
  }
  steps_.clear();
  isLoaded_ = true;
  verify(false);
}

// Does nothing until the room is loaded and the player is in it (after a reconnection: again). Both
// call this when they are done, so the last of them sends the request.
void PlaySceneController::verify(bool reconnection) {
  if (!isLoaded_ || !roomEntry().isIn() || retryTimer_.isRunning()) return;
  Value record{{"gameId", gameId}, {"zoneId", zoneId}};
  if (reconnection) record.set("reconnection", true);
  retryTimer_.start(
      [this, record] {
        if (!roomEntry().isIn()) return;
        cmd("enter_game_verify", record, this, [this](const Value& reply) { verified(reply); });
      },
      [] {
        if (roomEntry().isIn()) roomEntry().leaveNow(RoomEntry::kBusy);
      });
}

void PlaySceneController::verified(const Value& reply) {
  if (!isLoaded_) return;  // another screen was opened meanwhile
  retryTimer_.stop();
  if (isRefused(reply)) return roomEntry().leaveNow(reply["failMsg"].toText());
  transferView(MATCH_VIEW_PLAY);
  onRoomEntered(std::exchange(wasIn_, true));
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
  const Ref<VQMatchView> next = isKept ? playView_ : getMatchView(viewId);
  if (!next) return;
  if (view_ && view_ == playView_)
    view_->setVisible(false);
  else if (view_)
    view_->removeFromParent();
  view_ = next;
  viewId_ = viewId;
  if (viewId == MATCH_VIEW_PLAY) playView_ = next;
  if (!isKept) return void(getScene()->getRootView().addView(next));
  next->setVisible(true);
  next->refreshView();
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
