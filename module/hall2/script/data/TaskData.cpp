#include "module/hall2/script/data/TaskData.h"

#include <algorithm>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/file/Files.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/utils/Awards.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/pb/Cmd.h"

const Value& TaskData::getTaskDatas(int gameId) {
  if (gameId != gameId_) {
    gameId_ = gameId;
    tasks_ = {};
    requestedAt_ = -1e9;
  }
  constexpr double kPatience = 5;  // seconds; some callers ask at each caught fish
  if (tasks_.isNull() && steadySeconds() > requestedAt_ + kPatience) ask();
  return tasks_;
}

void TaskData::updataTaskData() {
  gameId_ = mainController().curGameId;
  tasks_ = {};
  ask();
}

void TaskData::ask() {
  requestedAt_ = steadySeconds();
  cmd("task_info", {{"gameId", gameId_}});
}

void TaskData::setTaskInfo(const Value& reply) {
  const int64_t game = reply["gameId"].toInt();  // 0 for the lobby, or if the server omits it
  if (game != gameId_ && (game || !tasks_.isNull())) return;  // no longer needed
  for (const Value& level : reply["dailyActivity"])
    dailyActivity_[int(level["activityId"].toInt())] = level;
  activity_ = int(reply["curDailyActivity"].toInt());
  tasks_ = Value::list();
  for (const char* list : {"hallTasks", "dayTasks"})
    if (tasks_.empty() && !reply[list].empty()) tasks_ = reply[list];
  sort(true);
}

// Moves complete tasks to the front. In a new list the last of them comes first; later they keep
// their order. Only the fishing game keeps claimed tasks.
void TaskData::sort(bool isNew) {
  std::vector<Value> list(tasks_.begin(), tasks_.end());
  if (!GamesData::isFishing())
    std::erase_if(list, [](const Value& task) { return task["alreadyGetAward"].toBool(); });
  const auto open = std::ranges::stable_partition(
      list, [](const Value& task) { return task["isComplete"].toBool(); });
  if (isNew) std::reverse(list.begin(), open.begin());
  if (!tasks_.isNull()) tasks_ = list;
  changed();
}

size_t TaskData::find(int taskId) const {
  size_t at = 0;
  while (at < tasks_.size() && tasks_[at]["taskId"] != taskId) ++at;
  return at;
}

void TaskData::updateFishTask(int taskId, int64_t progress) {
  put(find(taskId), taskId, progress);
  sort();
}

void TaskData::setClaimed(const Value& taskIds, const Value& reply) {
  if (reply.has("curActivity")) activity_ = int(reply["curActivity"].toInt());
  for (const Value& task : taskIds)
    leave(int(task.toInt()), int(reply["nextId"].toInt()), reply["curProgress"].toInt());
  sort();
}

void TaskData::leave(int taskId, int nextId, int64_t progress) {
  const size_t at = find(taskId);
  if (at == tasks_.size()) return;
  // If several tasks were claimed together, only one is replaced by the next task.
  if (nextId && (nextId == taskId || find(nextId) == tasks_.size()))
    put(at, nextId, progress);
  else
    tasks_.at(at).set("alreadyGetAward", true);
}

// If the tables don't have the task, nothing changes.
void TaskData::put(size_t at, int taskId, int64_t progress) {
  const Value& row =
      mainController().isHall() ? data().csv.getHallTask(taskId) : data().csv.getGameTask(taskId);
  if (row.isNull() || at == tasks_.size()) return;
  const Value reward = awardItems(row["reward"].toText())[0];
  Value& task = tasks_.at(at);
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
  const auto level = dailyActivity_.find(activityId);
  return level != dailyActivity_.end() && activity_ >= level->second["activity"].toInt();
}

bool TaskData::isGotActivity(int activityId) const {
  const auto level = dailyActivity_.find(activityId);
  return level == dailyActivity_.end() || level->second["state"] == int(AwardState::Claimed);
}

void TaskData::resetData() {
  tasks_ = {};
  gameId_ = activity_ = 0;
  requestedAt_ = -1e9;
  dailyActivity_.clear();
}

void TaskData::getJumpShowView(int jumpId) {
  if (jumpId >= 100) return hall().showAdJump("game", jumpId);
  const Value jumps = files().readJson("hall2/res/task/jumps.json");
  const Value& jump = jumps[std::to_string(jumpId)];
  hall().showAdJump(jump[0].toText(), jump[1]);
}
