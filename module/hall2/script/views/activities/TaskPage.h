// Base class of pages with tasks, in categories with a tab each. Rewards are claimed for one task,
// or for all of a category. Some pages add a prize draw.
//
// A task is {taskId, category, name, taskType, curProgress, totalProgress, growId, growValue,
// isComplete, alreadyGetAward}. The layout needs the nodes of Activity/Tasks.layout, or some of
// them.
#pragma once

#include "module/hall2/script/views/activities/RevealPage.h"

struct TaskPageConfig {
  const char *layout, *request, *claimRequest;
  struct Category {
    const char *name, *tip;
  };
  std::vector<Category> categories;  // numbered from 1
  int sharedProgressCategory = 0;    // the category whose tasks are steps with a common count
  std::vector<const char*> fieldsKeptIfMissing = {"taskInfo"};  // see ActivityPageOptions
};

class TaskPage : public RevealPage {
 protected:
  explicit TaskPage(const TaskPageConfig& pageConfig)
      : RevealPage({.layout = pageConfig.layout,
                    .request = pageConfig.request,
                    .fieldsKeptIfMissing = pageConfig.fieldsKeptIfMissing}),
        pageConfig_(pageConfig) {}

  void show(const Value& info) override;
  // Changes the record after a claim. Override it if the reply contains more.
  virtual void applyClaim(Value& info, const Value& reply);

 private:
  void showCategory();
  void claimTask(const Value& taskId);  // -1 for all of the category

  const TaskPageConfig pageConfig_;
  int category_ = 1;
};

// Shows a task in the nodes that the row has: Text_name, LoadingBar, Text_progress, Panel_items,
// and the button Button_lq, or without it Image_ready and Image_taken.
void fillTaskRow(const Row& row, const Value& task, std::function<void()> onClaim,
                 const Parts::FillFunction& fillItem = showItem);
