#include "module/game/ui/view/ErrorExitView.h"

#include "module/game/ui/controller/PlaySceneController.h"
#include "module/game/ui/dialog/AlertDialog.h"

void ErrorExitView::onEnter() {
  VQMatchView::onEnter();
  const std::string& why = controller().getGameData().errExitTips;
  const auto dialog =
      make<AlertDialog>("提示", why.empty() ? "比赛已经结束，点击“确认”返回大厅。" : why,
                        VQDialogBase::Params{.onDismissListener = [room = Ref(&controller())] {
                          room->exitMatch();
                        }});
  dialog->setButton1("确认", {});
  dialog->setCloseButton();
  dialog->show(*this);
}
