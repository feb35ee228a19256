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
  waiting_ = make<ProgressDialog>("取消托管中...");
  waiting_->setCanceledOnTouchOutside(false);
  waiting_->show(*director().getRunningScene());
  timeout_ = performWithDelay([this] { onDoUnTrustResult(false); }, timeout);
}

void PlayBasePlayView::onDoUnTrustResult(bool ok) {
  endUnTrust();
  if (!ok) newTip("取消托管失败，请重试");
}

void PlayBasePlayView::endUnTrust() {
  if (timeout_) stopAction(*std::exchange(timeout_, nullptr));
  if (waiting_) std::exchange(waiting_, nullptr)->dismiss();
}

void PlayBasePlayView::onExit() {
  closeBoutPrompt();
  endUnTrust();
  VQMatchView::onExit();
}
