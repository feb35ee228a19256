/*
 * Manages a view's bout dialog and the waiting dialog shown while automatic play is being ended.
 * The wait ends by a result, a timeout or the view's exit, which all go through
 * closeWaitingDialog().
 */
#include "module/game/others/PlayBasePlayView.h"

#include "engine/scene/Director.h"
#include "module/public/script/utils/MessageBox.h"

void PlayBasePlayView::replaceBoutDialog(Ref<VQDialogBase> dialog) {
  if (boutDialog_) boutDialog_->dismiss();
  boutDialog_ = std::move(dialog);
  if (boutDialog_) boutDialog_->show(*director().getRunningScene());
}

// The player ends automatic play.
void PlayBasePlayView::onDoUnTrust(double timeout) {
  // A repeated request replaces the earlier dialog and timer.
  closeWaitingDialog();
  waitingDialog_ = make<ProgressDialog>("取消托管中...");
  waitingDialog_->setCanceledOnTouchOutside(false);
  waitingDialog_->show(*director().getRunningScene());
  timeoutAction_ = performWithDelay([this] { onDoUnTrustResult(false); }, timeout);
}

void PlayBasePlayView::onDoUnTrustResult(bool isSuccess) {
  closeWaitingDialog();
  if (!isSuccess) newTip("取消托管失败，请重试");
}

void PlayBasePlayView::closeWaitingDialog() {
  // The member is cleared before the call, so a repeated call finds nothing to stop.
  if (timeoutAction_) stopAction(*std::exchange(timeoutAction_, nullptr));
  if (waitingDialog_) std::exchange(waitingDialog_, nullptr)->dismiss();
}

void PlayBasePlayView::onExit() {
  closeBoutPrompt();
  // The dialog belongs to the running scene, so it wouldn't leave with this view.
  closeWaitingDialog();
  VQMatchView::onExit();
}
