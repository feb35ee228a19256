// Rewards for the time in rooms, in several stages a day: an icon that counts down to the next one,
// and the window with all of them.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"

namespace {

// An icon and a window both read online_Progress from the player record, where curProgress is the
// number of the current stage and endTime the moment it can be claimed. Both draw again when that
// record changes or their countdown ends, and remove themselves once curProgress is 0. Claims from
// either go through claimStage(). The window also works out the gold of each stage from the VIP
// level and, in the fishing game, the cannon level.
constexpr int64_t kCannonLevelsPerPercent = 50;

const Value& onlineProgress() { return data().player.getPlayer()["online_Progress"]; }
int64_t currentStageNumber() { return onlineProgress()["curProgress"].toInt(); }
bool isCurrentStageClaimable() {
  return onlineProgress()["endTime"].toInt() <= VQTimeUtil::getCurrentServerTime();
}

std::string shortClockText(int64_t secondsLeft) {
  return timeText(secondsLeft, TimeStyle::ShortClock);
}

void claimStage(const Node& owner, int64_t stageNumber) {
  claim(owner, "game_time_progress_reward", {{"id", stageNumber}});
}

class OnlineIconView : public ViewBase {
 public:
  OnlineIconView() : ViewBase("hall2/res/onlineIcon/OnlineIconLayer.csb") {}

 protected:
  void onCreate() override {
    click("icon", SoundCue::None, [this] {
      // Decided at the moment of the tap, so a stage whose time has just run out is claimed
      // instead of opening the window.
      if (isCurrentStageClaimable()) return claimStage(*this, currentStageNumber());
      hall().open("showOnlineView");
    });
    observe(data().player.changed, [this](int growId) {
      // The store reports changes by growId. Those of single items, such as gold, do not affect
      // the stages.
      if (growId == PlayerStore::kPlayerRecord) refresh();
    });
    refresh();
  }

 private:
  void refresh() {
    // 0: all of today's rewards are claimed.
    if (!currentStageNumber()) return void(performWithDelay([this] { removeSelf(); }, 0));
    auto& countdownLabel = part<Label>("BFL_time");
    // A running countdown would go on writing to the label, over the text set below.
    stopCountdown(countdownLabel);
    setRedDot(part("icon"), isCurrentStageClaimable());
    if (isCurrentStageClaimable()) return countdownLabel.setText("领取");
    // When the time is up, refresh() runs again, finds the stage claimable and switches to the
    // claim text.
    showCountdown(
        countdownLabel, onlineProgress()["endTime"].toInt(), [this] { refresh(); }, shortClockText);
  }
};

class OnlineView : public ViewBase {
 public:
  OnlineView() : ViewBase("hall2/res/onlineIcon/OnlineLayer.csb") {}

 protected:
  void onCreate() override {
    click("Button_lookvip", SoundCue::Open, [] { hall().open("showVip"); });
    observe(data().player.changed, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord) refresh();
    });
    refresh();
  }

 private:
  // A percentage of the base gold, not an extra on top: 100 leaves the base amount as it is.
  static int64_t vipRewardPercent() {
    return data().csv.getMember(data().player.getMemberInfo().level)["percent"].toInt();
  }
  static int64_t cannonLevel() {
    return GamesData::isFishing() ? data().player.count(Grow::KVOR_GUN_LV) : 0;
  }

  // In the fishing game it is rounded down to hundreds.
  static int64_t rewardGold(const Value& stage) {
    const int64_t baseGold = stage["growValue"][0].toInt(),
                  vipGold = baseGold * vipRewardPercent() / 100;
    if (!GamesData::isFishing()) return vipGold;
    // Multiplied before dividing, so that cannon levels between two full steps of 50 count too.
    const int64_t cannonBonusGold = baseGold * cannonLevel() / kCannonLevelsPerPercent / 100;
    // The bonus is rounded down by itself and then again in the sum. A base of 5000 at 115 percent
    // gives 5750, and cannon level 250 adds 250, rounded to 200. The sum of 5950 becomes 5900,
    // where a single rounding would give 6000.
    return (vipGold + cannonBonusGold / 100 * 100) / 100 * 100;
  }

  void refresh() {
    // refresh() can be running inside onCreate() or a store callback, so the removal is put off by
    // a delay of 0 instead of happening in the middle of it.
    if (!currentStageNumber()) return void(performWithDelay([this] { removeSelf(); }, 0));
    // Whole percents, for the text only: cannon level 130 shows 2%, though rewardGold() counts it
    // as 2.6%.
    const int cannonBonusPercent = int(cannonLevel() / kCannonLevelsPerPercent),
              vipPercent = int(vipRewardPercent());
    setText("Addition",
            textf("会员奖励%d%%", vipPercent) +
                (cannonBonusPercent ? textf("  炮台加成%d%%", cannonBonusPercent) : ""));
    auto& countdownLabel = part<Label>("BFL_time");
    stopCountdown(countdownLabel);
    // A claimable stage starts no new countdown, so the last time shown would otherwise stay.
    countdownLabel.setText("");
    if (!isCurrentStageClaimable())
      showCountdown(
          countdownLabel, onlineProgress()["endTime"].toInt(), [this] { refresh(); },
          shortClockText);
    fillPanel(
        "Panel_stages", "Panel_stage", onlineProgress()["gameTimeRewards"],
        [this](const Row& row, const Value& stage) {
          // Rows count from 0, stages from 1 like curProgress. If that is 3, stages 1 and 2 are
          // claimed, 3 depends on the time, and later ones are not reached.
          const int64_t stageNumber = int64_t(row.index) + 1;
          // The time is in seconds, and %g drops needless zeros: 600 gives 10 and 90 gives 1.5.
          row.setText("Text_1", textf("%g分钟", stage["time"].toDouble() / 60));
          row.setText("reward_coin", amountText(rewardGold(stage)));
          setClaimButton(row.part<Button>("Button_1"),
                         stageNumber < currentStageNumber() ? AwardState::Claimed
                         : stageNumber == currentStageNumber() && isCurrentStageClaimable()
                             ? AwardState::Claimable
                             : AwardState::NotReached,
                         [this, stageNumber] { claimStage(*this, stageNumber); });
        },
        12);
  }
};

}  // namespace

REGISTER_VIEW(OnlineIconView);
REGISTER_VIEW(OnlineView);
