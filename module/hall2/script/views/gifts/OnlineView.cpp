// Rewards for the time in rooms, in several stages a day: an icon that counts down to the next one,
// and the window with all of them.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int64_t kLevelsPerPercent = 50;

const Value& onlineReward() { return data().player.getPlayer()["online_Progress"]; }
int64_t currentStage() { return onlineReward()["curProgress"].toInt(); }
bool isClaimable() {
  return onlineReward()["endTime"].toInt() <= VQTimeUtil::getCurrentServerTime();
}

std::string shortClock(int64_t secondsLeft) { return timeText(secondsLeft, TimeStyle::ShortClock); }

void claimStage(const Node& owner, int64_t stage) {
  claim(owner, "game_time_progress_reward", {{"id", stage}});
}

class OnlineIconView : public ViewBase {
 public:
  OnlineIconView() : ViewBase("hall2/res/onlineIcon/OnlineIconLayer.csb") {}

 protected:
  void onCreate() override {
    click("icon", SoundCue::None, [this] {
      if (isClaimable()) return claimStage(*this, currentStage());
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
    if (!currentStage()) return void(performWithDelay([this] { removeSelf(); }, 0));
    auto& clock = part<Label>("BFL_time");
    stopCountdown(clock);
    setRedDot(part("icon"), isClaimable());
    if (isClaimable()) return clock.setText("领取");
    showCountdown(clock, onlineReward()["endTime"].toInt(), [this] { refresh(); }, shortClock);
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
  static int64_t vipBonusPercent() {
    return data().csv.getMember(data().player.getMemberInfo().level)["percent"].toInt();
  }
  static int64_t gunLevel() {
    return GamesData::isFishing() ? data().player.grow(Grow::KVOR_GUN_LV) : 0;
  }

  // In the fishing game it is rounded down to hundreds.
  static int64_t rewardOf(const Value& stage) {
    const int64_t baseGold = stage["growValue"][0].toInt(),
                  vipGold = baseGold * vipBonusPercent() / 100;
    if (!GamesData::isFishing()) return vipGold;
    const int64_t gunGold = baseGold * gunLevel() / kLevelsPerPercent / 100;
    return (vipGold + gunGold / 100 * 100) / 100 * 100;
  }

  void refresh() {
    if (!currentStage()) return void(performWithDelay([this] { removeSelf(); }, 0));
    const int gunPercent = int(gunLevel() / kLevelsPerPercent), vipPercent = int(vipBonusPercent());
    setText("Addition", textf("会员奖励%d%%", vipPercent) +
                            (gunPercent ? textf("  炮台加成%d%%", gunPercent) : ""));
    auto& clock = part<Label>("BFL_time");
    stopCountdown(clock);
    clock.setText("");
    if (!isClaimable())
      showCountdown(clock, onlineReward()["endTime"].toInt(), [this] { refresh(); }, shortClock);
    fillPanel(
        "Panel_stages", "Panel_stage", onlineReward()["gameTimeRewards"],
        [this](const Row& row, const Value& stage) {
          const int64_t stageNumber = int64_t(row.index) + 1;
          row.setText("Text_1", textf("%g分钟", stage["time"].toDouble() / 60));
          row.setText("reward_coin", amountText(rewardOf(stage)));
          setClaimButton(row.part<Button>("Button_1"),
                         stageNumber < currentStage()                     ? AwardState::Claimed
                         : stageNumber == currentStage() && isClaimable() ? AwardState::Claimable
                                                                          : AwardState::NotReached,
                         [this, stageNumber] { claimStage(*this, stageNumber); });
        },
        12);
  }
};

}  // namespace

REGISTER_VIEW(OnlineIconView);
REGISTER_VIEW(OnlineView);
