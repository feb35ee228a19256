/*
 * Puts each task into one of three groups by its two flags, and uses that same decision both to
 * order a list and to find claimable tasks.
 */
#include "module/hall2/script/data/TaskBoard.h"

#include <algorithm>

namespace {

// The order of these names is the sort order of the list.
enum SortGroup { Claimable, Incomplete, Claimed };

SortGroup sortGroupOf(const Value& task) {
  if (task["alreadyGetAward"].toBool()) return Claimed;
  return task["isComplete"].toBool() ? Claimable : Incomplete;
}

}  // namespace

Value orderedTasks(const Value& tasks) {
  std::vector<Value> sortedTasks(tasks.begin(), tasks.end());
  std::ranges::sort(sortedTasks, {}, [](const Value& task) {
    // The group is compared first and the id only within a group, so a claimable task 9 comes
    // before an incomplete task 3.
    return std::pair(sortGroupOf(task), task["taskId"].toInt());
  });
  return sortedTasks;
}

bool hasClaimableTask(const Value& tasks) {
  return std::ranges::any_of(tasks,
                             [](const Value& task) { return sortGroupOf(task) == Claimable; });
}

void markTaskClaimed(Value& tasks, const Value& taskId, const Value& nextTask) {
  for (size_t i = 0; i < tasks.size(); ++i) {
    if (tasks[i]["taskId"] != taskId) continue;
    Value& task = tasks.at(i);
    if (nextTask) {
      task = nextTask;
    } else {
      task.set("isComplete", true);
      task.set("alreadyGetAward", true);
    }
    break;
  }
  tasks = orderedTasks(tasks);
}
