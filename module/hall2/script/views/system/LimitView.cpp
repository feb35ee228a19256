// The player has won or lost too much in this room and has to leave it. Argument: {winGold}.
#include "module/game/controller/RoomEntry.h"
#include "module/hall2/script/views/system/NoticeCountdown.h"
#include "module/public/script/mvc/ViewBase.h"

namespace {

class LimitView : public ViewBase {
 public:
  LimitView() : ViewBase("hall2/res/winlimit/LimitView.csb") {}

 protected:
  void onCreate() override {
    setText("Text_prompt",
            "您当前输赢金币为：" + arguments()["winGold"].toText("0") + ",已超过上限");
    const auto leave = [this] {
      roomEntry().leave();
      removeSelf();
    };
    click("Button_Confirm", SoundCue::Close, leave);
    countDownThenCall(part<Label>("Text_Count"), leave);
  }
};

}  // namespace

REGISTER_VIEW(LimitView);
