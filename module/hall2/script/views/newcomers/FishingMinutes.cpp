// Rewards for the minutes that a newcomer has spent fishing. Some can only be claimed from the
// second day on.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

struct XSZX : ActivityPage {
  XSZX() : ActivityPage({"hall2/res/NewerAct/XSZX/XSZX.csb", "active_novice_online_info"}) {}

  void show(const Value& info) override {
    // The end and the server's time are in milliseconds, so their difference is divided by 1000.
    // The fished time already comes in seconds.
    const int64_t fishedSeconds = info["totalFishOnlineSecond"].toInt(),
                  secondsLeft =
                      (info["activeEndTime"].toInt() - VQTimeUtil::getCurrentServerTime()) / 1000;
    Value rewards = Value::list();
    // The state is computed here rather than in the rows, so that the grid and the red dot agree.
    // A reward for the second day counts as not reached, even if the player has fished long
    // enough.
    for (const Value& reward : info["awardInfo"])
      rewards.push(withState(
          reward,
          !isForTomorrow(reward) && fishedSeconds >= reward["needTotalFishOnlineTime"].toInt()));
    // Whole minutes are shown, so 150 seconds appear as 2.
    setText("Text_online",
            "已在线时间：" + (fishedSeconds ? fullCountText(fishedSeconds / 60) + "分钟" : "0分"));
    setText("Text_time",
            "剩余时间：" + (secondsLeft > 0 ? timeText(secondsLeft, TimeStyle::Hours) : ""));
    fillGrid("ListView_rewards", "Panel_reward", rewards,
             [this](const Row& row, const Value& reward) {
               const auto state = AwardState(reward["state"].toInt());
               // Divided as a double, so a goal of 90 seconds is shown as 1.5 minutes, and %g
               // leaves out the decimals of a whole number.
               const double neededMinutes = double(reward["needTotalFishOnlineTime"].toInt()) / 60;
               row.fillPanel("Panel_items", "Panel_item", firstFew(itemsOf(reward), 1),
                             showItemWithUsualAmount);
               row.setText("Text_minutes", textf("在线%g分钟", neededMinutes), 160);
               row.setShown("Text_tomorrow", isForTomorrow(reward));
               row.setShown("Image_ready", state == AwardState::Claimable);
               row.setShown("Image_taken", state == AwardState::Claimed);
             });
    setEntryRedDot(hasClaimableReward(rewards));
    click("Button_all", SoundCue::Open, [this] {
      // The request names no reward. The reply lists the ids that were granted, and just those are
      // marked as claimed in the stored info.
      claimReward("active_novice_online_award", {}, [](Value& storedInfo, const Value& reply) {
        for (const Value& id : reply["ids"])
          setFieldById(storedInfo.at("awardInfo"), {"id", id}, {"alreadyGetAward", true});
      });
    });
  }

  bool isForTomorrow(const Value& reward) const {
    // Holds until the server reports that the second day has begun. Rewards without the condition
    // are never held back.
    return reward["needSecondDayGet"].toBool() &&
           !currentInfo()["activeTimeSecondDayAfter"].toBool();
  }
};

}  // namespace

REGISTER_ACTIVITY(210, XSZX, "在线奖励");
