#include "module/game/ui/view/ErrorExitView.h"

#include "module/game/ui/controller/PlaySceneController.h"
#include "module/public/script/utils/MessageBox.h"

void ErrorExitView::onEnter() {
  VQMatchView::onEnter();
  const std::string& why = controller().getGameData().errExitTips;
  newDialog(why.empty() ? "比赛已经结束，点击“确认”返回大厅。" : why,
            [room = Ref(&controller())] { room->exitMatch(); });
}
