// Asks whether the player really wants to leave the room, and shows the rewards that he can still
// get today.
#include "engine/core/Clock.h"
#include "engine/node/Label.h"
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

// With 3 hours or less to midnight the text points to tomorrow, otherwise it lists the gift
// periods. At 21:30, 9000 seconds remain, which is below 10800, so the first text is chosen.
std::string timedGiftText() {
  // From the end of the day's last gift to midnight.
  constexpr int64_t kSecondsAfterLastGift = 3 * kSecondsPerHour;
  return secondsToNextDay() <= kSecondsAfterLastGift ? "明日再领取哦！"
                                                     : "领奖时间:\n" + timedGiftPeriodText();
}

// Opened under the name "leavegame", for instance by quit() in the settings when they were opened
// in a room.
struct FishExitView : ViewBase {
  FishExitView() : ViewBase("kelpora/res/popup/FishExit.csb") {}

  void onCreate() override {
    closeBy("Button_cancel");
    // This view closes with the room.
    click("Button_exit", SoundCue::Close, [] { roomEntry().leave(); });
    // The list is built once, when the view opens. An item brings either a finished state text or
    // the online flag, whose text has to change while the view is open.
    Value items = Value::list();
    if (data().channelData.get_product_band() != "vuwezi")
      items.push({{"name", "在线奖励"}, {"icon", "public/btn_time_buy.png"}, {"online", true}});
    const std::string reliefText =
        "剩余" + std::to_string(data().player.count(Grow::RELIEF_CNT)) + "次";
    // Read here once, so the sign-in row keeps its text until the view is opened again.
    const bool hasSignedIn = data().welfare.getdaySign()["isSign"].toBool();
    items.push({{"name", "破产补助"}, {"icon", "Items/coin.png"}, {"state", reliefText}});
    if (data().switches.isOn("btnTimeAward"))
      items.push(
          {{"name", "定时礼包"}, {"icon", "public/btn_day_gift.png"}, {"state", timedGiftText()}});
    if (data().switches.isOn("btnSign"))
      items.push({{"name", "每日签到"},
                  {"icon", "public/mrqd.png"},
                  {"state", hasSignedIn ? "今日已签到" : "今日未签到"}});
    fillPanel(
        "Panel_items", "Panel_item", items,
        [](Row row, const Value& item) {
          row.setText("Text_name", item["name"]);
          row.setPicture("Image_icon", item["icon"].toText());
          row.setText("Text_state", item["state"]);
          // Has to follow the line that sets Text_state from the item, because it overwrites the
          // same label with the running countdown.
          if (item["online"].toBool()) showOnlineReward(row.part<Label>("Text_state"));
        },
        8);
  }

  // Shows only minutes and seconds, like the countdown at the reward itself.
  static void showOnlineReward(Label& label) {
    const Value& onlineReward = data().player.getPlayer()["online_Progress"];
    // A progress of 0 means that no online reward is left today, so no countdown is started.
    if (!onlineReward["curProgress"].toInt()) return label.setText("今日已领取完");
    const auto claimTimeText = [](int64_t secondsLeft) {
      // The remainder drops whole hours: 3725 seconds become 125, shown as 2 minutes and 5
      // seconds.
      return timeText(secondsLeft % kSecondsPerHour, TimeStyle::ShortClock) + "可领取";
    };
    // Gives the label its text for zero seconds before the countdown takes over; the end callback
    // puts the same text back.
    label.setText(claimTimeText(0));
    showCountdown(
        label, onlineReward["endTime"].toInt(),
        [&label, claimTimeText] { label.setText(claimTimeText(0)); }, claimTimeText);
  }
};
REGISTER_POPUP("leavegame", FishExitView);

}  // namespace
