// Rewards for seven days, with a goal for each day. The arguments are {day, sevenDay}, and "isExit"
// if closing the window leaves the room. The game doesn't open it yet.
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/kit.h"
#include "module/kelpora/script/popup/PopupManager.h"

namespace {

constexpr int kDays = 7;

class SevenDayView : public ViewBase {
 public:
  SevenDayView() : ViewBase("kelpora/res/tasks/SevenDay.csb") {}

 private:
  void onCreate() override {
    today_ = int(arguments()["day"].toInt());
    fillList("ListView_day", "Panel_day", arguments()["sevenDay"],
             [this](const Row& row, const Value& goal) { fillDay(row, goal); });
    const Value& goal = todaysGoal();
    setClaimButton(part<Button>("Button_receive"),
                   isClaimed(goal) ? AwardState::Claimed
                   : isDone(goal)  ? AwardState::Claimable
                                   : AwardState::NotReached,
                   [this] {
                     cmd("fish_server_day_award", {{"day", today_}});
                     removeSelf();
                   });
    if (arguments()["isExit"].toBool())
      click("Button_close", SoundCue::Close, [this] {
        removeSelf();
        roomEntry().leave();
      });
    constexpr int kVisibleDays = 4;
    part<ListView>("ListView_day")
        .jumpToPercent(100 * std::clamp(float(today_ - 2) / (kDays - kVisibleDays), 0.f, 1.f));
  }

  const Value& todaysGoal() const {
    static const Value kNone;
    return today_ >= 1 && today_ <= kDays ? arguments()["sevenDay"][size_t(today_ - 1)] : kNone;
  }
  static bool isClaimed(const Value& goal) {
    return AwardState(goal["state"].toInt()) == AwardState::Claimed;
  }
  static int64_t progressOf(const Value& goal) {
    const std::string action = goal["action"].toText();
    if (action == "cannonLv") return data().player.grow(Grow::KELPORA_GROW_GUNMAX);
    if (action == "playerLv") return data().player.grow(Grow::KVOR_PLAYER_LV);
    return goal["progress"].toInt();
  }
  static bool isDone(const Value& goal) {
    return goal["cnt"].toInt() > 0 && progressOf(goal) >= goal["cnt"].toInt();
  }

  void fillDay(const Row& row, const Value& goal) {
    const int day = int(row.index) + 1;
    row.setText("Text_day", "第" + std::to_string(day + 1) + "天");
    row.setText("Text_condition", goal["desc"]);
    row.fillPanel("Panel_items", "Panel_item", itemsOf(goal["growIds"], goal["values"]), showItem,
                  4);
    row.setText("Text_progress", progressText(progressOf(goal), goal["cnt"].toInt()));
    row.setText("Text_state", isClaimed(goal)     ? "已领取"
                              : day < today_      ? "已过期"
                              : day == today_ + 1 ? "明日可领"
                                                  : "");
    row.setChosen(day == today_);
  }

  int today_ = 0;
};
REGISTER_POPUP("SevenDay", SevenDayView);

}  // namespace
