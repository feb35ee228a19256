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

std::string tabButton(size_t index) { return "Button_tab" + std::to_string(index + 1); }

}  // namespace

void taskRow(const Row& row, const Value& task, std::function<void()> claim,
             const Parts::Fill& fillItem) {
  constexpr int kTimedType = 6;
  const auto hasNode = [&](const char* name) { return !row.all(name).empty(); };
  const bool isTimed = task.has("taskType") && task["taskType"] == kTimedType;
  const int64_t unit = isTimed ? 60 : 1, reached = task["curProgress"].toInt(),
                goal = task["totalProgress"].toInt();
  const AwardState state = taskState(task);
  row.setText("Text_name", task["name"], 355);
  row.setText("Text_progress", allDigits(reached / unit) + "/" + allDigits(goal / unit));
  if (hasNode("LoadingBar"))
    row.part<LoadingBar>("LoadingBar").setPercent(percentOf(reached, goal));
  row.fillPanel("Panel_items", "Panel_item", itemsOf(task), fillItem, 6);
  if (hasNode("Button_lq")) {
    setClaimButton(row.part<Button>("Button_lq"), state, std::move(claim));
  } else {
    row.setShown("Image_ready", state == AwardState::Claimable);
    row.setShown("Image_taken", state == AwardState::Claimed);
  }
}

void TaskPage::show(const Value& info) {
  const Value& tasks = info["taskInfo"];
  std::vector<std::string> buttons;
  showPeriod("Text_time");
  for (size_t i = 0; i < style_.categories.size(); ++i) {
    buttons.push_back(tabButton(i));
    setText(buttons[i], style_.categories[i].name);
    setRedDot(part(buttons[i]), hasClaimable(tasksOfCategory(tasks, int(i) + 1)));
  }
  setTabs(
      buttons,
      [this](size_t tab) {
        const bool isNewTab = category_ != int(tab) + 1;
        category_ = int(tab) + 1;
        showCategory();
        if (isNewTab) part<ListView>("ListView_tasks").jumpToPercent(0);
      },
      size_t(category_ - 1));
  click("Button_all", SoundCue::Open, [this] { claimTask(-1); });
  setEntryRedDot(hasClaimable(tasks));
}

void TaskPage::showCategory() {
  const bool hasSteps = category_ == style_.stepsCategory;
  const Value tasks = tasksOfCategory(info()["taskInfo"], category_);
  std::string tip = style_.categories[size_t(category_ - 1)].tip;
  if (hasSteps && !tasks.empty()) {
    const Value& last = *std::ranges::max_element(
        tasks, {}, [](const Value& task) { return task["taskId"].toInt(); });
    tip = "收集资源:" + last["curProgress"].toText("0") + "/" + last["totalProgress"].toText("0");
  }
  setText("Text_tip", tip);
  setShown("Button_all", !hasSteps);
  if (!all("Button_rules").empty()) setShown("Button_rules", hasSteps);
  fillList("ListView_tasks", "Panel_task", orderedTasks(tasks),
           [=, this](const Row& row, const Value& task) {
             taskRow(row, task, [this, id = task["taskId"]] { claimTask(id); });
             if (!hasSteps) return;
             row.setText("Text_progress", "资源到达" + task["totalProgress"].toText());
             row.setShown("Panel_bar", false);
           });
}

void TaskPage::claimTask(const Value& taskId) {
  claimReward(style_.claimRequest, {{"category", category_}, {"taskId", taskId}},
              [this](Value& info, const Value& reply) { applyClaim(info, reply); });
}

void TaskPage::applyClaim(Value& info, const Value& reply) {
  Value& tasks = info.at("taskInfo");
  for (size_t i = 0; i < tasks.size(); ++i)
    if (tasks[i]["category"] == reply["category"] && reply["taskIds"].contains(tasks[i]["taskId"]))
      tasks.at(i).set("alreadyGetAward", true);
}
