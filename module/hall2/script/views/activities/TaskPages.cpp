// The task pages of the warship and of the secret orders.
#include "module/hall2/script/views/activities/TaskPage.h"

namespace {

// Category 4 is the one with a common count, so on that tab showCategory() hides Button_all, shows
// Button_rules and replaces the configured tip unless the tab has no tasks.
struct ZJRW : TaskPage {
  ZJRW()
      : TaskPage({.layout = "hall2/res/Activity/new/ZJHD/ZJRW.csb",
                  .request = "active_warship_task_info",
                  .claimRequest = "active_warship_task_award",
                  .categories = {{"每日收集", "提示：每日收集每天0时刷新"},
                                 {"每日收集Ⅱ", "提示：每日收集Ⅱ每天0时刷新"},
                                 {"深海收集", "提示：深海收集活动期间仅可完成一次"},
                                 {"无限收集", "提示：无限收集活动期间仅可完成一次"}},
                  .sharedProgressCategory = 4}) {}

  void show(const Value& info) override {
    TaskPage::show(info);
    // Only the tap is set here. Whether the button can be seen is decided by showCategory() for
    // each tab.
    click("Button_rules", SoundCue::Open, [] { showActivityRules("warship"); });
  }
};

// sharedProgressCategory stays 0, which no category has because they count from 1. All four tabs
// therefore show their configured tips and Button_all.
struct SHML : TaskPage {
  SHML()
      : TaskPage({.layout = "hall2/res/Activity/new/SHML/SHML.csb",
                  .request = "active_secret_order_task_info",
                  .claimRequest = "active_secret_order_task_award",
                  .categories = {{"密探报到", "提示：密探报到活动期间仅可完成一次"},
                                 {"每日密令", "提示：每日密令每天0时刷新"},
                                 {"挑战密令", "提示：挑战密令活动期间仅可完成一次"},
                                 {"挑战密令Ⅱ", "提示：挑战密令Ⅱ活动期间仅可完成一次"}}}) {}
};

}  // namespace

REGISTER_ACTIVITY(40, SHML, "深海密令");
REGISTER_ACTIVITY(46, ZJRW, "战舰任务");
