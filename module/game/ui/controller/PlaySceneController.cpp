/*
 * Runs a room in a fixed order: a view for the current state, the loading steps, the server's
 * confirmation, then the play view and the hook onRoomEntered(). A reconnection repeats only the
 * confirmation. `isLoaded_` and the retry timer decide whether a request may be sent and whether
 * its reply still counts. onPause() clears them along with the views, so the next onSceneEnter()
 * starts again.
 */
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
  roomEntry().onReturnedToRoom.connect(this, [this] {
    confirmationRetryTimer_.stop();  // a request over the old connection gets no reply
    if (isInPlayView()) onReconnected();
    // This would do nothing if the timer were still running, which is another reason to stop it
    // first.
    requestEntryConfirmation(true);
  });
}

void PlaySceneController::exitMatch() { roomEntry().leave(); }

void PlaySceneController::onDestory() { soundManager().stopBg(); }

void PlaySceneController::onBackPressed() {
  // There is no view between onPause() and the next onSceneEnter(), so the key is ignored then.
  if (currentView_) currentView_->onBackPressed();
}

void PlaySceneController::handleMsg(const Message& message) {
  if (currentView_) currentView_->handleMsg(message);
}

// --- Entering the room ---

void PlaySceneController::onSceneEnter() {
  constexpr double kLoadingDelay = 0.8;
  // The view must exist before the first step, or the progress would not be shown.
  showViewForState();
  loadingSteps_ = loadingSteps();
  doneStepCount_ = 0;
  const double delay = loadingSteps_.empty() ? 0 : kLoadingDelay;
  getScene()->performWithDelay([this] { runNextLoadingStep(); }, delay);
}

void PlaySceneController::runNextLoadingStep() {
  if (doneStepCount_ < loadingSteps_.size()) {
    // The count goes up before the step runs, so a step that fails isn't run again. With 4 steps,
    // the view shows 25, 50, 75 and 100.
    runAndReportErrors(loadingSteps_[doneStepCount_++]);
    if (currentView_) currentView_->showProgress(int(doneStepCount_ * 100 / loadingSteps_.size()));
    return void(getScene()->performWithDelay([this] { runNextLoadingStep(); }, 0));
  }
  loadingSteps_.clear();
  isLoaded_ = true;
  requestEntryConfirmation(false);
}

// Does nothing until the room is loaded and the player is in it (after a reconnection: again). Both
// call this when they are done, so the last of them sends the request.
void PlaySceneController::requestEntryConfirmation(bool isReconnection) {
  if (!isLoaded_ || !roomEntry().isInRoom() || confirmationRetryTimer_.isRunning()) return;
  Value request{{"gameId", gameId}, {"zoneId", zoneId}};
  if (isReconnection) request.set("reconnection", true);
  confirmationRetryTimer_.start(
      [this, request] {
        // The connection may be lost between two attempts. Then this attempt sends nothing.
        if (!roomEntry().isInRoom()) return;
        cmd("enter_game_verify", request, this,
            [this](const Value& reply) { handleConfirmation(reply); });
      },
      [] {
        if (roomEntry().isInRoom()) roomEntry().leaveNow(RoomEntry::kBusyText);
      });
}

void PlaySceneController::handleConfirmation(const Value& reply) {
  if (!isLoaded_) return;  // another screen was opened meanwhile
  confirmationRetryTimer_.stop();
  if (isRefused(reply)) return roomEntry().leaveNow(reply["failMsg"].toText());
  transferView(MATCH_VIEW_PLAY);
  // The exchange returns the old value: false the first time, true from then on. onPause() doesn't
  // reset it, so returning from another screen also counts as `again`.
  onRoomEntered(std::exchange(wasEntered_, true));
}

// The views are deleted with their scene.
void PlaySceneController::onPause() {
  currentView_ = playView_ = nullptr;
  isLoaded_ = false;
  confirmationRetryTimer_.stop();
}

// --- The views of the room ---

Ref<VQMatchView> PlaySceneController::getMatchView(int viewId) {
  if (viewId == MATCH_VIEW_ROUND_WAIT) return make<RoundWaitView>(*this);
  if (viewId == MATCH_VIEW_ERROR_EXIT) return make<ErrorExitView>(*this);
  // The play view isn't created here, so a game must override this method. For null,
  // transferView() keeps the current view.
  return {};
}

void PlaySceneController::transferView(int viewId) {
  // The view is already the current one, so it is only refreshed and not created again.
  if (currentView_ && viewId == currentViewId_) {
    currentView_->setVisible(true);
    return currentView_->refreshView();
  }
  const bool reusesPlayView = viewId == MATCH_VIEW_PLAY && playView_;
  const Ref<VQMatchView> nextView = reusesPlayView ? playView_ : getMatchView(viewId);
  if (!nextView) return;
  // From the play view to the waiting view and back, the play view is hidden, then shown and
  // refreshed. The waiting view is removed and will be created anew next time.
  if (currentView_ && currentView_ == playView_)
    currentView_->setVisible(false);
  else if (currentView_)
    currentView_->removeFromParent();
  currentView_ = nextView;
  currentViewId_ = viewId;
  if (viewId == MATCH_VIEW_PLAY) playView_ = nextView;
  if (!reusesPlayView) return void(getScene()->getRootView().addView(nextView));
  nextView->setVisible(true);
  nextView->refreshView();
}

void PlaySceneController::renewPlayView() {
  if (!playView_) return;
  const bool wasShown = isInPlayView();
  playView_->removeFromParent();
  playView_ = nullptr;
  // A hidden play view is only dropped here. The next transfer to it creates a new one.
  if (!wasShown) return;
  // Otherwise transferView() would find the same id and refresh the removed view instead of
  // creating a new one.
  currentView_ = nullptr;
  transferView(MATCH_VIEW_PLAY);
}
