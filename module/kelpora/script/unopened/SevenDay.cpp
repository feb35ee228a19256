// Rewards for seven days, from a player's second day on, with a goal for each. The arguments are
// {day, sevenDay}, and "isExit" if closing the window leaves the room. The game doesn't open it
// yet.
#include "module/game/controller/RoomEntry.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/kelpora/script/utils/PopupManager.h"

namespace {

constexpr int kDayCount = 7;

class SevenDayView : public ViewBase {
 public:
  SevenDayView() : ViewBase("kelpora/res/tasks/SevenDay.csb") {}

 private:
  void onCreate() override {
    currentDayNumber_ = int(arguments()["day"].toInt());
    fillList("ListView_day", "Panel_day", arguments()["sevenDay"],
             [this](const Row& row, const Value& dayRecord) { fillDay(row, dayRecord); });
    // The button at the bottom concerns only the current day; the rows above just show the state
    // of each day.
    const Value& dayRecord = todaysRecord();
    // Claimed is tested first, because a claimed day has usually reached its goal as well and
    // would look claimable again.
    setClaimButton(part<Button>("Button_receive"),
                   isClaimed(dayRecord)       ? AwardState::Claimed
                   : isGoalReached(dayRecord) ? AwardState::Claimable
                                              : AwardState::NotReached,
                   [this] {
                     cmd("fish_server_day_award", {{"day", currentDayNumber_}});
                     removeSelf();
                   });
    if (arguments()["isExit"].toBool())
      click("Button_close", SoundCue::Close, [this] {
        removeSelf();
        roomEntry().leave();
      });
    constexpr int kVisibleDays = 4;
    // Four of the seven rows are visible, so the list can scroll by three. Day 2 and earlier give
    // 0%, day 3 gives 33%, and day 5 and later give 100%. In between, the current day is the
    // second visible row.
    part<ListView>("ListView_day")
        .jumpToPercent(
            100 * std::clamp(float(currentDayNumber_ - 2) / (kDayCount - kVisibleDays), 0.f, 1.f));
  }

  // Days count from 1 and the list from 0. Outside days 1 to 7 a shared empty record is returned;
  // it's static because the function returns a reference.
  const Value& todaysRecord() const {
    static const Value kNoRecord;
    return currentDayNumber_ >= 1 && currentDayNumber_ <= kDayCount
               ? arguments()["sevenDay"][size_t(currentDayNumber_ - 1)]
               : kNoRecord;
  }
  static bool isClaimed(const Value& dayRecord) {
    return AwardState(dayRecord["state"].toInt()) == AwardState::Claimed;
  }
  // The two level goals are read from the player's current data, so they ignore the progress in
  // the record. Other goals use the record's own number.
  static int64_t progressOf(const Value& dayRecord) {
    const std::string action = dayRecord["action"].toText();
    if (action == "cannonLv") return data().player.count(Grow::KELPORA_GROW_GUNMAX);
    if (action == "playerLv") return data().player.count(Grow::KVOR_PLAYER_LV);
    return dayRecord["progress"].toInt();
  }
  static bool isGoalReached(const Value& dayRecord) {
    // Without the first test, a record with no goal would count as reached, since 0 >= 0.
    return dayRecord["cnt"].toInt() > 0 && progressOf(dayRecord) >= dayRecord["cnt"].toInt();
  }

  void fillDay(const Row& row, const Value& dayRecord) {
    const int dayNumber = int(row.index) + 1;  // 1 is the player's second day
    // Row 0 has day number 1 but is titled as day 2, because the rewards begin on the second day.
    row.setText("Text_day", "第" + std::to_string(dayNumber + 1) + "天");
    row.setText("Text_condition", dayRecord["desc"]);
    row.fillPanel("Panel_items", "Panel_item", itemsOf(dayRecord["growIds"], dayRecord["values"]),
                  showItem, 4);
    row.setText("Text_progress", progressText(progressOf(dayRecord), dayRecord["cnt"].toInt()));
    // The order matters: a past day that was claimed must not be shown as expired. With current
    // day 3, unclaimed days 1 and 2 are expired, day 4 can be claimed tomorrow, and day 3 and days
    // 5 to 7 have no text.
    row.setText("Text_state", isClaimed(dayRecord)                 ? "已领取"
                              : dayNumber < currentDayNumber_      ? "已过期"
                              : dayNumber == currentDayNumber_ + 1 ? "明日可领"
                                                                   : "");
    row.setChosen(dayNumber == currentDayNumber_);
  }

  int currentDayNumber_ = 0;
};
REGISTER_POPUP("SevenDay", SevenDayView);

}  // namespace
