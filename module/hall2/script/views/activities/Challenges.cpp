// Challenges are groups of tasks. A group has one counter and several steps, each with a reward.
// There is another reward for finishing all groups of a category.
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/views/activities/ActivityPage.h"

namespace {

constexpr size_t kMaxTabs = 3;

// The counter belongs to the group and is shared by its steps, so it is passed in separately. With
// a counter of 5, steps that need 3 and 5 are reached, and one that needs 10 is not.
AwardState stateOf(const Value& step, int64_t counterValue) {
  return awardState(step, counterValue >= step["totalProgress"].toInt());
}
AwardState stateOf(const Value& bonus) { return stateOf(bonus, bonus["curProgress"].toInt()); }
// A category without bonus items counts as having no bonus. This has to be asked before the state,
// because a progress of 0 with a goal of 0 would count as reached.
bool hasBonus(const Value& category) { return !itemsOf(category["taskAllDoneInfo"]).empty(); }

// Used for the red dot of each tab and, over all categories, for the dot of the activity's entry.
bool hasClaimableStepOrBonus(const Value& category) {
  if (hasBonus(category) && stateOf(category["taskAllDoneInfo"]) == AwardState::Claimable)
    return true;
  for (const Value& group : category["groupInfo"])
    for (const Value& step : group["taskInfo"])
      if (stateOf(step, group["curProgress"].toInt()) == AwardState::Claimable) return true;
  return false;
}

// show() sets up the tabs and passes the chosen one to showCategory(), which fills the groups and
// the bonus. Claims are marked in the stored info by id, not by position.
class JXTZ : public ActivityPage {
 public:
  JXTZ() : ActivityPage({"hall2/res/Activity/new/JXTZ/JXTZ.csb", "active_challenge_task_info"}) {}

 private:
  void show(const Value& info) override {
    const Value& categories = info["categoryInfo"];
    // Tabs appear for two or three categories. With one category, or with more than three, the
    // first is shown without tabs.
    const bool hasTabs = categories.size() > 1 && categories.size() <= kMaxTabs;
    showPeriod("Text_time");
    setEntryRedDot(std::ranges::any_of(categories, hasClaimableStepOrBonus));
    // A single category has no tab to carry its name, so the title does.
    setText("Text_title", categories.size() == 1 ? categories[0]["categoryName"] : Value(""));
    std::vector<std::string> buttons;
    // Goes over all three buttons, also those without a category, so that buttons left over from
    // an earlier reply are hidden. The index can therefore lie past the last category.
    for (size_t i = 0; i < kMaxTabs; ++i) {
      const std::string buttonName = "Button_tab" + std::to_string(i + 1);
      setShown(buttonName, hasTabs && i < categories.size());
      setText(buttonName, categories[i]["categoryName"]);
      setRedDot(part(buttonName), hasClaimableStepOrBonus(categories[i]));
      if (hasTabs && i < categories.size()) buttons.push_back(buttonName);
    }
    // Hidden first because the return for an empty list skips showCategory(), which would
    // otherwise decide about this panel.
    setShown("Panel_all", false);
    if (categories.empty()) return fillList("ListView_groups", "Panel_group", {}, {});
    if (!hasTabs) return showCategory(0);
    // A new reply can have fewer categories than before. If tab 2 was open and two buttons remain,
    // tab 1 is opened. There are at least two buttons here, so the subtraction cannot wrap around.
    setTabs(buttons, [this](size_t tab) { showCategory(tab); }, std::min(tab_, buttons.size() - 1));
  }

  void showCategory(size_t tab) {
    // Stores the new tab and compares it with the old one in one step. The list jumps to its top
    // only after a real change, so a refresh of the same tab doesn't scroll it.
    const bool isNewTab = std::exchange(tab_, tab) != tab;
    const Value& category = currentInfo()["categoryInfo"][tab];
    setText("Text_reset",
            category["resetType"] == 1 ? "以下任务每日重置" : "以下任务每期可完成一次");
    fillList("ListView_groups", "Panel_group", category["groupInfo"],
             [this](const Row& row, const Value& group) { fillGroup(row, group); });
    if (isNewTab) part<ListView>("ListView_groups").jumpToPercent(0);
    setShown("Panel_all", hasBonus(category));
    showBonus(category["categoryId"], category["taskAllDoneInfo"]);
  }

  void fillGroup(const Row& row, const Value& group) {
    constexpr int kSecondsTaskType = 6;
    // Such counters are in seconds but shown in whole minutes: 150 becomes 2. The states are still
    // compared in seconds, so the rounding doesn't affect what can be claimed.
    const bool countsSeconds = group["taskType"] == kSecondsTaskType;
    const int64_t counterValue = group["curProgress"].toInt();
    row.setText("Text_name", group["taskGroupName"], 300);
    row.setText("Text_progress",
                "当前进度:" + (countsSeconds ? fullCountText(counterValue / 60) + "分钟"
                                             : fullCountText(counterValue)));
    row.fillPanel(
        "Panel_steps", "Panel_step", group["taskInfo"],
        [&, this](const Row& cell, const Value& step) {
          const AwardState state = stateOf(step, counterValue);
          const int64_t goal = step["totalProgress"].toInt();
          if (const Value items = itemsOf(step); !items.empty())
            showItemWithUsualAmount(cell, items[0]);
          cell.setShown("Button_get", state == AwardState::Claimable);
          cell.setShown("Text_taken", state == AwardState::Claimed);
          cell.setShown("Panel_goal", state == AwardState::NotReached);
          cell.setText("Text_goal", countsSeconds ? fullCountText(goal / 60) : amountText(goal),
                       96);
          // The id is copied because the click comes after this function has returned, when the
          // locals captured by reference no longer exist.
          cell.click("Button_get", SoundCue::Open, [this, id = step["taskId"]] { claimStep(id); });
        },
        8);
  }

  // Knows just the step's id, so after the claim it tries the step list of each group in each
  // category. Reading goes through [] and writing through at(), which gives access to the stored
  // values themselves.
  void claimStep(const Value& stepId) {
    claimReward("active_challenge_task_get_award", {{"taskId", stepId}},
                [stepId](Value& info, const Value&) {
                  Value& categories = info.at("categoryInfo");
                  for (size_t i = 0; i < categories.size(); ++i)
                    for (size_t groupIndex = 0; groupIndex < categories[i]["groupInfo"].size();
                         ++groupIndex)
                      setFieldById(categories.at(i).at("groupInfo").at(groupIndex).at("taskInfo"),
                                   {"taskId", stepId}, {"alreadyGetAward", true});
                });
  }

  // The numbers here count finished groups, not steps. It is also called for a category without a
  // bonus, whose panel showCategory() has hidden.
  void showBonus(const Value& categoryId, const Value& bonus) {
    setText("Text_all", bonus["totalProgress"].toText("0") + "组任务全达成\n可领取");
    setText("Text_done",
            progressText(bonus["curProgress"].toInt(), bonus["totalProgress"].toInt()));
    fillPanel("Panel_bonus", "Panel_item", itemsOf(bonus), showItemWithUsualAmount, 6);
    setClaimButton(part<Button>("Button_all"), stateOf(bonus),
                   [this, categoryId] {
                     claimReward(
                         "active_challenge_task_get_category_all_done_award",
                         {{"categoryId", categoryId}}, [categoryId](Value& info, const Value&) {
                           Value& categories = info.at("categoryInfo");
                           // Finds the category by its id, since the open tab may have changed
                           // between the click and the reply.
                           for (size_t i = 0; i < categories.size(); ++i)
                             if (categories[i]["categoryId"] == categoryId)
                               categories.at(i).at("taskAllDoneInfo").set("alreadyGetAward", true);
                         });
                   },
                   {.notReached = "领取", .claimed = "已完成"});
  }

  // Index of the open category, kept when show() runs again.
  size_t tab_ = 0;
};

}  // namespace

REGISTER_ACTIVITY(39, JXTZ, "极限挑战");
