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
                  .pointsField = "bossTotalScore",
                  .goalsField = "totalScoreItems",
                  .tierNames = {"免费奖励", "深海礼包"},
                  .goalTemplate = "所需资源{}",
                  .priceSuffix = "元购买"}) {}

 private:
  void show(const Value& info) override {
    TierPage::show(info);
    const Value& tasks = info["taskInfo"];
    const bool hasTierReward = hasClaimableTierReward(info["shopInfo"]),
               hasTaskReward = hasClaimableTask(tasks);
    setRedDot(part("Button_resources"), hasTierReward);
    setRedDot(part("Button_hunting"), hasTaskReward);
    setEntryRedDot(hasTierReward || hasTaskReward);
    const bool isGiftBought = info["shopInfo"][1]["alreadyBuy"].toBool();
    setText("Text_tips", isGiftBought ? "已解锁" : "购买礼包后解锁");
    part<Label>("Text_tips").setColor(isGiftBought ? Color{120, 200, 255} : Color{255, 233, 168});
    click("Button_rule", SoundCue::Open, [] { showActivityRules("bossTask"); });
    setPanelTabs({"Button_resources", "Button_hunting"}, {"Panel_resources", "ListView_tasks"});
    fillList("ListView_tasks", "Panel_task", orderedTasks(tasks),
             [this](const Row& row, const Value& task) {
               fillTaskRow(
                   row, task,
                   [this, id = task["taskId"]] {
                     claimReward("active_boss_task_award", {{"taskId", id}});
                   },
                   showItemWithUsualAmount);
             });
  }

  // The reply lists all claimed ids, whichever tier they are in.
  void claimAll() override {
    claimReward(pageConfig().claimRequest, {}, [](Value& info, const Value& reply) {
      Value& tiers = info.at("shopInfo");
      for (size_t tierIndex = 0; tierIndex < tiers.size(); ++tierIndex)
        for (const Value& id : reply["ids"])
          markRewardClaimed(tiers.at(tierIndex).at("awardItemInfo"), id);
    });
  }
};

}  // namespace

REGISTER_ACTIVITY(50, BossTask, "深海任务");
