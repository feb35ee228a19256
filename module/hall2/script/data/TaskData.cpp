/*
 * Holds one task list at a time, for the game in gameId_; null means that it hasn't arrived, while
 * an empty list is a valid answer. getTaskDatas requests a missing list, setTaskInfo takes the
 * reply if it still fits, and progress and claims then edit the list in place. These edits end in
 * sortAndAnnounceTasks, which may move or remove tasks, so an index from indexOf must not be kept
 * beyond it. The points and their rewards stay when the game changes.
 */
#include "module/hall2/script/data/TaskData.h"

#include <algorithm>
#include <vector>

#include "engine/core/Clock.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/Awards.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Cmd.h"

const Value& TaskData::getTaskDatas(int gameId) {
  if (gameId != gameId_) {
    gameId_ = gameId;
    tasks_ = {};
    // A time far in the past lets the request for the new game go out at once, even if another was
    // sent a moment ago.
    requestedAt_ = -1e9;
  }
  constexpr double kReplyTimeout = 5;  // some callers ask at each caught fish
  // After a request at second 10, calls up to second 15 only return null; a later call asks again
  // if there is still no list.
  if (tasks_.isNull() && steadySeconds() > requestedAt_ + kReplyTimeout) requestTasks();
  return tasks_;
}

void TaskData::updataTaskData() {
  gameId_ = mainController().curGameId;
  tasks_ = {};
  requestTasks();
}

void TaskData::requestTasks() {
  requestedAt_ = steadySeconds();
  cmd("task_info", {{"gameId", gameId_}});
}

void TaskData::setTaskInfo(const Value& reply) {
  const int64_t gameId = reply["gameId"].toInt();  // 0 for the lobby, or if the server omits it
  // With gameId_ 7, a reply for game 5 is dropped. A reply with 0 is taken only while the list is
  // still null, since it can't be told which game it belongs to.
  if (gameId != gameId_ && (gameId || !tasks_.isNull())) return;  // no longer needed
  for (const Value& reward : reply["dailyActivity"])
    activityRewards_[int(reward["activityId"].toInt())] = reward;
  activityPoints_ = int(reply["curDailyActivity"].toInt());
  tasks_ = Value::list();
  // The first of the two fields that isn't empty is used, so dayTasks counts only without
  // hallTasks.
  for (const char* field : {"hallTasks", "dayTasks"})
    if (tasks_.empty() && !reply[field].empty()) tasks_ = reply[field];
  sortAndAnnounceTasks(true);
}

// Moves complete tasks to the front. In a new list the last of them comes first; later they keep
// their order. Only the fishing game keeps claimed tasks.
void TaskData::sortAndAnnounceTasks(bool isNewList) {
  std::vector<Value> tasks(tasks_.begin(), tasks_.end());
  if (!GamesData::isFishing())
    std::erase_if(tasks, [](const Value& task) { return task["alreadyGetAward"].toBool(); });
  const auto incompleteTasks = std::ranges::stable_partition(
      tasks, [](const Value& task) { return task["isComplete"].toBool(); });
  // The second group starts where the complete tasks end, so only these are reversed. From A, B, C
  // with B incomplete, the partition makes A, C, B and a new list becomes C, A, B.
  if (isNewList) std::reverse(tasks.begin(), incompleteTasks.begin());
  // Null must stay null: an empty list would look like an answer, and getTaskDatas would no longer
  // request the tasks.
  if (!tasks_.isNull()) tasks_ = tasks;
  changed();
}

size_t TaskData::indexOf(int taskId) const {
  size_t index = 0;
  while (index < tasks_.size() && tasks_[index]["taskId"] != taskId) ++index;
  return index;
}

void TaskData::updateFishTask(int taskId, int64_t progress) {
  setTask(indexOf(taskId), taskId, progress);
  sortAndAnnounceTasks();
}

void TaskData::setClaimed(const Value& taskIds, const Value& reply) {
  if (reply.has("curActivity")) activityPoints_ = int(reply["curActivity"].toInt());
  // Each claimed task is offered the same nextId. If 4 and 5 are claimed with nextId 6, task 4
  // becomes 6; then 6 is already in the list, so 5 is only marked as claimed.
  for (const Value& taskId : taskIds)
    replaceClaimed(int(taskId.toInt()), int(reply["nextId"].toInt()), reply["curProgress"].toInt());
  sortAndAnnounceTasks();
}

void TaskData::replaceClaimed(int taskId, int nextTaskId, int64_t progress) {
  const size_t index = indexOf(taskId);
  if (index == tasks_.size()) return;
  // If several tasks were claimed together, only one is replaced by the next task.
  if (nextTaskId && (nextTaskId == taskId || indexOf(nextTaskId) == tasks_.size()))
    setTask(index, nextTaskId, progress);
  else
    tasks_.at(index).set("alreadyGetAward", true);
}

// If the tables don't have the task, nothing changes.
void TaskData::setTask(size_t index, int taskId, int64_t progress) {
  const Value& row =
      mainController().isHall() ? data().csv.getHallTask(taskId) : data().csv.getGameTask(taskId);
  if (row.isNull() || index == tasks_.size()) return;
  // Only the first item of the reward is used, so growId and growValue below are lists of one
  // element.
  const Value reward = parseAwardItems(row["reward"].toText())[0];
  Value& task = tasks_.at(index);
  task.set("taskId", taskId);
  task.set("curProgress", progress);
  task.set("growId", Value::list({reward["growId"]}));
  task.set("growValue", Value::list({reward["value"]}));
  task.set("isComplete", row["totalProgress"].toInt() <= progress);
}

bool TaskData::checkDayTasksIsHaveAward() const {
  for (const Value& task : tasks_)
    if (task["isComplete"].toBool() && !task["alreadyGetAward"].toBool()) return true;
  return false;
}

bool TaskData::isArriveActivity(int activityId) const {
  const auto reward = activityRewards_.find(activityId);
  // An unknown reward is never reached here but counts as claimed in isGotActivity, so it can't
  // appear claimable.
  return reward != activityRewards_.end() && activityPoints_ >= reward->second["activity"].toInt();
}

bool TaskData::isGotActivity(int activityId) const {
  const auto reward = activityRewards_.find(activityId);
  return reward == activityRewards_.end() || reward->second["state"] == int(AwardState::Claimed);
}

void TaskData::resetData() {
  tasks_ = {};
  gameId_ = activityPoints_ = 0;
  // Without this, a request shortly before the reset would hold back the next one for up to five
  // seconds.
  requestedAt_ = -1e9;
  activityRewards_.clear();
}
