// Rewards for what the bosses of the sea drop. The more the player has collected, the more rewards
// he gets, and twice as many if he has bought the gift. There are also daily tasks.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/TaskBoard.h"
#include "module/hall2/script/views/activities/TaskPage.h"
#include "module/hall2/script/views/activities/TierPage.h"

namespace {

class BossTask : public TierPage {
 public:
  BossTask()
      : TierPage({.layout = "hall2/res/Activity/new/BossTakandRank/BossTask.csb",
                  .request = "active_boss_task_info",
                  .claimRequest = "active_boss_task_akey_total_award",
                  .ownField = "bossTotalScore",
                  .goalsField = "totalScoreItems",
                  .tierNames = {"免费奖励", "深海礼包"},
                  .goalText = "所需资源{}",
                  .priceText = "元购买"}) {}

 private:
  void show(const Value& info) override {
    TierPage::show(info);
    const Value& tasks = info["taskInfo"];
    const bool hasTierReward = hasClaimableTier(info["shopInfo"]),
               hasTaskReward = hasClaimable(tasks);
    setRedDot(part("Button_resources"), hasTierReward);
    setRedDot(part("Button_hunting"), hasTaskReward);
    setEntryRedDot(hasTierReward || hasTaskReward);
    const bool isBought = info["shopInfo"][1]["alreadyBuy"].toBool();
    setText("Text_tips", isBought ? "已解锁" : "购买礼包后解锁");
    part<Label>("Text_tips").setColor(isBought ? Color{120, 200, 255} : Color{255, 233, 168});
    click("Button_rule", SoundCue::Open, [] { showActivityRules("bossTask"); });
    tabPanels({"Button_resources", "Button_hunting"}, {"Panel_resources", "ListView_tasks"});
    fillList("ListView_tasks", "Panel_task", orderedTasks(tasks),
             [this](const Row& row, const Value& task) {
               taskRow(
                   row, task,
                   [this, id = task["taskId"]] {
                     claimReward("active_boss_task_award", {{"taskId", id}});
                   },
                   showItemExactly);
             });
  }

  // The reply lists all claimed ids, whichever tier they are in.
  void claimAll() override {
    claimReward(style().claimRequest, {}, [](Value& info, const Value& reply) {
      Value& tiers = info.at("shopInfo");
      for (size_t tier = 0; tier < tiers.size(); ++tier)
        for (const Value& id : reply["ids"])
          markRewardClaimed(tiers.at(tier).at("awardItemInfo"), id);
    });
  }
};

}  // namespace

REGISTER_ACTIVITY(50, BossTask, "深海任务");
