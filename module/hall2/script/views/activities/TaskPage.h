// Tasks in categories, a tab each. What is done pays once: one task at a time, or all of a
// category. On some pages the player draws lots for it.
//
// A task is {taskId, category, name, taskType, curProgress, totalProgress, growId, growValue,
// isComplete, alreadyGetAward}. The layout has the pieces of Activity/Tasks.layout, or some of
// them.
#pragma once

#include "module/hall2/script/views/activities/RevealPage.h"

struct TaskStyle {
  const char *layout, *request, *award;
  struct Category {
    const char *name, *tip;
  };
  std::vector<Category> categories;  // from 1
  int ladder = 0;  // a category whose tasks are steps of one way, without a bar of their own
  std::vector<const char*> kept = {"taskInfo"};  // see ActivityRow
};

class TaskPage : public RevealPage {
 protected:
  explicit TaskPage(const TaskStyle& style)
      : RevealPage({.layout = style.layout, .request = style.request, .kept = style.kept}),
        style_(style) {}

  void show(const Value& info) override;
  // The record after a claim; a page that counts something else has more to change.
  virtual void taken(Value& info, const Value& reply);

 private:
  void showCategory();
  void takeTask(const Value& task);  // -1 all of the category

  const TaskStyle style_;
  int category_ = 1;
};

// Fills what the row has of a task: Text_name, its bar and Text_progress, Panel_items, the button
// Button_lq, or a row without one Image_ready and Image_taken.
void taskRow(const Row& row, const Value& task, std::function<void()> claim,
             const Parts::Fill& item = showItem);
