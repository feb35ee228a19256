#include "module/hall2/script/data/TaskBoard.h"

#include <algorithm>

namespace {

enum Group { Claimable, Open, Done };

Group groupOf(const Value& task) {
  if (task["alreadyGetAward"].toBool()) return Done;
  return task["isComplete"].toBool() ? Claimable : Open;
}

}  // namespace

Value orderedTasks(const Value& tasks) {
  std::vector<Value> ordered(tasks.begin(), tasks.end());
  std::ranges::sort(ordered, {}, [](const Value& task) {
    return std::pair(groupOf(task), task["taskId"].toInt());
  });
  return ordered;
}

bool hasClaimable(const Value& tasks) {
  return std::ranges::any_of(tasks, [](const Value& task) { return groupOf(task) == Claimable; });
}

void finishTask(Value& tasks, const Value& taskId, const Value& next) {
  for (size_t i = 0; i < tasks.size(); ++i) {
    if (tasks[i]["taskId"] != taskId) continue;
    Value& task = tasks.at(i);
    if (next) {
      task = next;
    } else {
      task.set("isComplete", true);
      task.set("alreadyGetAward", true);
    }
    break;
  }
  tasks = orderedTasks(tasks);
}
