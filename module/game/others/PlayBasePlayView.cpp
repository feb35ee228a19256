#include "module/game/others/PlayBasePlayView.h"

#include "engine/scene/Director.h"
#include "module/public/script/utils/MessageBox.h"

void PlayBasePlayView::showPrompt(Ref<VQDialogBase> prompt) {
  if (prompt_) prompt_->dismiss();
  prompt_ = std::move(prompt);
  if (prompt_) prompt_->show(*director().getRunningScene());
}

void PlayBasePlayView::onDoUnTrust(double timeout) {
  endUnTrust();
  waitingDialog_ = make<ProgressDialog>("取消托管中...");
  waitingDialog_->setCanceledOnTouchOutside(false);
  waitingDialog_->show(*director().getRunningScene());
  timeoutAction_ = performWithDelay([this] { onDoUnTrustResult(false); }, timeout);
}

void PlayBasePlayView::onDoUnTrustResult(bool isSuccess) {
  endUnTrust();
  if (!isSuccess) newTip("取消托管失败，请重试");
}

void PlayBasePlayView::endUnTrust() {
  if (timeoutAction_) stopAction(*std::exchange(timeoutAction_, nullptr));
  if (waitingDialog_) std::exchange(waitingDialog_, nullptr)->dismiss();
}

void PlayBasePlayView::onExit() {
  closeBoutPrompt();
  endUnTrust();
  VQMatchView::onExit();
}
