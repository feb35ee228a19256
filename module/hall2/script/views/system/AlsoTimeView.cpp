// The player has played too long today. Tells him when he may log in again, and quits the program.
#include "engine/core/Text.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/sdk/util/VQInterface.h"

namespace {

class AlsoTimeView : public ViewBase {
 public:
  AlsoTimeView() : ViewBase("hall2/res/AlsoTime/AlsoTimeView.csb") {}

 protected:
  void onCreate() override {
    const int minutesLeft =
        int(data().playTime.getonlineTime()["antiAddictionTime"].toInt() / 60'000);
    setText("Text_Time",
            textf("%02d小时%02d分后可以登陆游戏。", minutesLeft / 60, minutesLeft % 60));
    click("Button_Confirm", SoundCue::Close, [] { vqInterface().exitApp(); });
  }
};

}  // namespace

REGISTER_VIEW(AlsoTimeView);
