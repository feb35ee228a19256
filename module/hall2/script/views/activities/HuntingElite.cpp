// Tasks that require certain catches. They are rewarded once a day, or once during the activity.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/TaskPage.h"

namespace {

struct HuntingElite : ActivityPage {
  HuntingElite()
      : ActivityPage({.layout = "hall2/res/Activity/HuntingElite.csb",
                      .request = "active_hunting_fish_elite",
                      .reloadsAfterPurchase = false}) {}

  void show(const Value& info) override {
    const Value& tasks = info["taskInfos"];
    showBanner("Image_banner");
    showPeriod("Text_time", PeriodFormat::MonthDay, "活动时间：");
    setEntryRedDot(hasClaimableReward(tasks));
    // Rows are sorted by state, so their positions don't match those in the record, and a claim
    // has to identify its task by id.
    fillList("ListView_tasks", "Panel_task", sortedByState(tasks),
             [this](const Row& row, const Value& task) { fillTask(row, task); });
  }

  void fillTask(const Row& row, const Value& task) {
    constexpr int kDailyReset = 1, kNoReset = 2;
    const auto state = AwardState(task["state"].toInt());
    const Value itemIds = firstFew(task["awardGrowId"], 3);
    // fillTaskRow is given a record with its own field names, so the task is translated here. The
    // state is split into two flags, and a task that isn't reached yet has neither. Up to three
    // items are shown.
    fillTaskRow(
        row,
        {{"name", task["name"]},
         {"curProgress", task["curProgress"]},
         {"totalProgress", task["totalProgress"]},
         {"growId", itemIds},
         {"growValue", task["awardGrowValue"]},
         {"isComplete", state == AwardState::Claimable},
         {"alreadyGetAward", state == AwardState::Claimed}},
        [this, task] {
          // Two different fields identify the task: the request sends taskId, while the entry in
          // the record is found by id. The handler owns a copy of the task, since it runs after
          // the row was filled.
          claimReward("active_hunting_fish_elite_get_award", {{"taskId", task["taskId"]}},
                      [id = task["id"]](Value& info, const Value&) {
                        markRewardClaimed(info.at("taskInfos"), id);
                      });
        },
        showItemWithUsualAmount);
    // Any other reset type clears the text, so that no wrong promise is shown.
    row.setText("Text_times", task["resetType"] == kDailyReset ? "每日可领一次"
                              : task["resetType"] == kNoReset  ? "活动可领一次"
                                                               : "");
  }
};

}  // namespace

REGISTER_ACTIVITY(15, HuntingElite, "捕鱼精英");
