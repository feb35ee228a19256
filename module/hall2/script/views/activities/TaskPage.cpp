/*
 * Draws a page of tasks sorted into tabs, and sends the claims for them. show() sets the tabs up
 * with their red dots, and the tab callback stores the category and calls showCategory(), which
 * fills the list from currentInfo(), so a later tap on a tab works with the current record. Claims
 * go through claimTask() to claimReward(), whose callback applyClaim() marks the tasks in the
 * record. category_ counts from 1, while tabs and the category vector count from 0, so conversions
 * add or subtract one.
 */
#include "module/hall2/script/views/activities/TaskPage.h"
#include "module/hall2/script/component/ClaimRows.h"
#include "module/hall2/script/data/TaskBoard.h"

namespace {

Value tasksOfCategory(const Value& tasks, int category) {
  Value categoryTasks = Value::list();
  for (const Value& task : tasks)
    if (task["category"] == category) categoryTasks.push(task);
  return categoryTasks;
}

std::string tabButtonName(size_t index) { return "Button_tab" + std::to_string(index + 1); }

}  // namespace

void fillTaskRow(const Row& row, const Value& task, std::function<void()> onClaim,
                 const Parts::FillFunction& fillItem) {
  constexpr int kSecondsTaskType = 6;
  const auto hasNode = [&](const char* name) { return !row.findAll(name).empty(); };
  const bool countsSeconds = task.has("taskType") && task["taskType"] == kSecondsTaskType;
  // Both numbers are divided for the text only: with a task of type 6, 150 of 600 is shown as 2 of
  // 10. The bar takes the undivided counts and so keeps the exact share.
  const int64_t countPerShownUnit = countsSeconds ? 60 : 1,
                reachedCount = task["curProgress"].toInt(), goal = task["totalProgress"].toInt();
  const AwardState state = taskState(task);
  row.setText("Text_name", task["name"], 355);
  row.setText("Text_progress",
              progressText(reachedCount / countPerShownUnit, goal / countPerShownUnit));
  if (hasNode("LoadingBar"))
    row.part<LoadingBar>("LoadingBar").setPercent(percentOf(reachedCount, goal));
  row.fillPanel("Panel_items", "Panel_item", itemsOf(task), fillItem, 6);
  if (hasNode("Button_lq")) {
    setClaimButton(row.part<Button>("Button_lq"), state, std::move(onClaim));
  } else {
    row.setShown("Image_ready", state == AwardState::Claimable);
    row.setShown("Image_taken", state == AwardState::Claimed);
  }
}

void TaskPage::show(const Value& info) {
  const Value& tasks = info["taskInfo"];
  std::vector<std::string> buttonNames;
  showPeriod("Text_time");
  for (size_t i = 0; i < pageConfig_.categories.size(); ++i) {
    buttonNames.push_back(tabButtonName(i));
    setText(buttonNames[i], pageConfig_.categories[i].name);
    setRedDot(part(buttonNames[i]), hasClaimableTask(tasksOfCategory(tasks, int(i) + 1)));
  }
  setTabs(
      buttonNames,
      [this](size_t tab) {
        // Compared before category_ is overwritten, so that the list jumps to its top for another
        // tab but not when the same tab is chosen again.
        const bool hasTabChanged = category_ != int(tab) + 1;
        category_ = int(tab) + 1;
        showCategory();
        if (hasTabChanged) part<ListView>("ListView_tasks").jumpToPercent(0);
      },
      size_t(category_ - 1));
  click("Button_all", SoundCue::Open, [this] { claimTask(-1); });
  setEntryRedDot(hasClaimableTask(tasks));
}

void TaskPage::showCategory() {
  const bool hasSteps = category_ == pageConfig_.sharedProgressCategory;
  const Value tasks = tasksOfCategory(currentInfo()["taskInfo"], category_);
  std::string tip = pageConfig_.categories[size_t(category_ - 1)].tip;
  if (hasSteps && !tasks.empty()) {
    // The tasks share one count, so the one with the highest taskId stands for the whole series in
    // the tip. The check for an empty list must come first, because max_element would then return
    // the end, which can't be dereferenced.
    const Value& lastTask = *std::ranges::max_element(
        tasks, {}, [](const Value& task) { return task["taskId"].toInt(); });
    tip = "收集资源:" +
          progressText(lastTask["curProgress"].toInt(), lastTask["totalProgress"].toInt());
  }
  setText("Text_tip", tip);
  setShown("Button_all", !hasSteps);
  if (!findAll("Button_rules").empty()) setShown("Button_rules", hasSteps);
  fillList("ListView_tasks", "Panel_task", orderedTasks(tasks),
           [=, this](const Row& row, const Value& task) {
             // The id is copied into the callback, because a tap comes long after this local list
             // of tasks is gone.
             fillTaskRow(row, task, [this, id = task["taskId"]] { claimTask(id); });
             if (!hasSteps) return;
             // Must follow fillTaskRow(), which has just written the usual progress to the same
             // node. A step shows only the amount it needs, since the tip already has the common
             // count.
             row.setText("Text_progress", "资源到达" + task["totalProgress"].toText());
             row.setShown("Panel_bar", false);
           });
}

void TaskPage::claimTask(const Value& taskId) {
  claimReward(pageConfig_.claimRequest, {{"category", category_}, {"taskId", taskId}},
              [this](Value& info, const Value& reply) { applyClaim(info, reply); });
}

void TaskPage::applyClaim(Value& info, const Value& reply) {
  Value& tasks = info.at("taskInfo");
  // Both the category and the id must match. After a claim with -1 the reply can list several ids,
  // so the loop doesn't stop at the first match.
  for (size_t i = 0; i < tasks.size(); ++i)
    if (tasks[i]["category"] == reply["category"] && reply["taskIds"].contains(tasks[i]["taskId"]))
      tasks.at(i).set("alreadyGetAward", true);
}
