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
                  .award = "active_boss_task_akey_total_award",
                  .own = "bossTotalScore",
                  .goals = "totalScoreItems",
                  .names = {"免费奖励", "深海礼包"},
                  .goalText = "所需资源{}",
                  .price = "元购买"}) {}

 private:
  void show(const Value& info) override {
    TierPage::show(info);
    const Value& tasks = info["taskInfo"];
    const bool isTier = hasReadyTier(info["shopInfo"]), isTask = hasClaimable(tasks);
    setRedDot(part("Button_resources"), isTier);
    setRedDot(part("Button_hunting"), isTask);
    setEntryRedDot(isTier || isTask);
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
                   showUsual);
             });
  }

  // The reply lists all claimed ids, whichever line they are in.
  void takeAll() override {
    claimReward(style().award, {}, [](Value& info, const Value& reply) {
      Value& lines = info.at("shopInfo");
      for (size_t line = 0; line < lines.size(); ++line)
        for (const Value& id : reply["ids"])
          markRewardClaimed(lines.at(line).at("awardItemInfo"), id);
    });
  }
};

}  // namespace

REGISTER_ACTIVITY(50, BossTask, "深海任务");
