// Rewards for the time in rooms, in several stages a day: an icon that counts down to the next one,
// and the window with all of them.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int64_t kLevelsPerPercent = 50;

const Value& progress() { return data().player.getPlayer()["online_Progress"]; }
int64_t stage() { return progress()["curProgress"].toInt(); }
bool isReady() { return progress()["endTime"].toInt() <= VQTimeUtil::getCurrentServerTime(); }

std::string shortClock(int64_t left) { return timeText(left, TimeStyle::ShortClock); }

void take(const Node& owner, int64_t stage) {
  claim(owner, "game_time_progress_reward", {{"id", stage}});
}

class OnlineIconView : public ViewBase {
 public:
  OnlineIconView() : ViewBase("hall2/res/onlineIcon/OnlineIconLayer.csb") {}

 protected:
  void onCreate() override {
    click("icon", SoundCue::None, [this] {
      if (isReady()) return take(*this, stage());
      hall().open("showOnlineView");
    });
    observe(data().player.changed, [this](int id) {
      if (id == 0) refresh();
    });
    refresh();
  }

 private:
  void refresh() {
    // 0: all of today's rewards are claimed.
    if (!stage()) return void(performWithDelay([this] { removeSelf(); }, 0));
    auto& clock = part<Label>("BFL_time");
    stopCountdown(clock);
    setRedDot(part("icon"), isReady());
    if (isReady()) return clock.setText("领取");
    countdown(clock, progress()["endTime"].toInt(), [this] { refresh(); }, shortClock);
  }
};

class OnlineView : public ViewBase {
 public:
  OnlineView() : ViewBase("hall2/res/onlineIcon/OnlineLayer.csb") {}

 protected:
  void onCreate() override {
    click("Button_lookvip", SoundCue::Open, [] { hall().open("showVip"); });
    observe(data().player.changed, [this](int id) {
      if (id == 0) refresh();
    });
    refresh();
  }

 private:
  static int64_t memberPercent() {
    return data().csv.getMember(data().player.getMemberInfo().level)["percent"].toInt();
  }
  static int64_t gunLevel() {
    return GamesData::isFishing() ? data().player.grow(Grow::KVOR_GUN_LV) : 0;
  }

  // In the fishing game it is rounded down to hundreds.
  static int64_t rewardOf(const Value& stage) {
    const int64_t base = stage["growValue"][0].toInt(), members = base * memberPercent() / 100;
    if (!GamesData::isFishing()) return members;
    const int64_t gun = base * gunLevel() / kLevelsPerPercent / 100;
    return (members + gun / 100 * 100) / 100 * 100;
  }

  void refresh() {
    if (!stage()) return void(performWithDelay([this] { removeSelf(); }, 0));
    const int gun = int(gunLevel() / kLevelsPerPercent), members = int(memberPercent());
    setText("Addition", textf("会员奖励%d%%", members) + (gun ? textf("  炮台加成%d%%", gun) : ""));
    auto& clock = part<Label>("BFL_time");
    stopCountdown(clock);
    clock.setText("");
    if (!isReady())
      countdown(clock, progress()["endTime"].toInt(), [this] { refresh(); }, shortClock);
    fillPanel(
        "Panel_stages", "Panel_stage", progress()["gameTimeRewards"],
        [this](const Row& row, const Value& one) {
          const int64_t number = int64_t(row.index) + 1;
          row.setText("Text_1", textf("%g分钟", one["time"].toDouble() / 60));
          row.setText("reward_coin", amountText(rewardOf(one)));
          claimButton(row.part<Button>("Button_1"),
                      number < stage()                 ? AwardState::Claimed
                      : number == stage() && isReady() ? AwardState::Claimable
                                                       : AwardState::NotReached,
                      [this, number] { take(*this, number); });
        },
        12);
  }
};

}  // namespace

REGISTER_VIEW(OnlineIconView);
REGISTER_VIEW(OnlineView);
