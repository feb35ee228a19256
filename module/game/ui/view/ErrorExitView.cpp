/*
 * Shows the message as soon as the view is entered.
 */
#include "module/game/ui/view/ErrorExitView.h"

#include "module/game/ui/controller/PlaySceneController.h"
#include "module/game/ui/dialog/AlertDialog.h"

void ErrorExitView::onEnter() {
  VQMatchView::onEnter();
  const std::string& reason = controller().getGameData().earlyEndReason;
  // The exit hangs on the dismissal, not on a button, so button 1 needs no function. The Ref keeps
  // the controller alive until then.
  const auto dialog = make<AlertDialog>(
      "提示", reason.empty() ? "比赛已经结束，点击“确认”返回大厅。" : reason,
      VQDialogBase::Params{.onDismissListener = [roomController = Ref(&controller())] {
        roomController->exitMatch();
      }});
  dialog->setButton1("确认", {});
  dialog->setCloseButton();
  dialog->show(*this);
}
