// Reminds the player each hour to take a rest. After too many hours it quits the program.
#include "engine/core/Clock.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/hall2/script/views/system/NoticeCountdown.h"
#include "module/public/script/mvc/ViewBase.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// Works out the whole hours online from the play time data and then takes one of two ways: a
// reminder that the player can close, or a countdown that ends the program.
class TimeRemindView : public ViewBase {
 public:
  TimeRemindView() : ViewBase("hall2/res/TimeRemind/TimeRemindView.csb") {}

 protected:
  void onCreate() override {
    constexpr int64_t kMaxHours = 5;
    const Value& playTime = data().playTime.getonlineTime();
    // Part hours are dropped, so 2 hours 54 minutes shows 2. Longer times are cut to 5, so the
    // comparison below also holds after 7 hours.
    const int64_t onlineHours =
        std::min(playTime["onlineTime"].toInt() / kMillisPerHour, kMaxHours);
    // Five hours alone aren't enough: with an antiAddictionTime of 0 the player still gets only
    // the reminder.
    const bool isTimeUp = onlineHours == kMaxHours && playTime["antiAddictionTime"].toInt() != 0;
    setText("Text_remind", "您已累计在线" + std::to_string(onlineHours) +
                               (isTimeUp ? "小时，倒计时结束后将自动下线" : "小时，请注意休息"));
    const auto quit = [] { vqInterface().exitApp(); };
    if (isTimeUp) {
      setShown("Text_Count", true);
      countDownThenCall(part<Label>("Text_Count"), quit);
      // The button doesn't cancel the countdown, it only quits sooner.
      click("Button_Confirm", SoundCue::Close, quit);
    } else {
      closeBy("Button_Confirm");
    }
  }
};

}  // namespace

REGISTER_VIEW(TimeRemindView);
