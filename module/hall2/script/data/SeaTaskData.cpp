/*
 * Keeps the sea tasks on one board per category, together with the chests and two kinds of points.
 * A full reply replaces everything, and later messages change single chests, tasks and points.
 * Both end in announceChange(), which sets the red dot before it notifies the listeners.
 */
#include "module/hall2/script/data/SeaTaskData.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/TaskBoard.h"
#include "module/public/script/utils/Items.h"

void SeaTaskData::setMaritimeMissionInfoMsg(const Value& reply) {
  info_ = reply;
  boards_.fill(Value::list());
  for (const Value& task : reply["taskInfo"]) {
    const int64_t category = task["category"].toInt();
    // The boards are indexed from 0, so category 2 goes to the second one. Tasks of other
    // categories are dropped.
    if (category >= Daily && category <= Master) boards_[size_t(category - 1)].push(task);
  }
  for (Value& board : boards_) board = orderedTasks(board);
  // A full reply carries totals, so the points restart at 0 here. Updates add to them instead.
  voyagePoints = achievementPoints = 0;
  addPoints(itemsOf(reply["seaGrowId"], reply["seaGrowValue"]));
  announceChange();
}

void SeaTaskData::changeMaritimeMissionTaskInfo(Value reply) {
  // Until the full reply has arrived there is nothing to update.
  if (info_.isNull()) return;
  if (reply.has("seaDayActivity")) info_.set("seaDayActivity", reply["seaDayActivity"]);
  for (size_t i = 0; reply.has("boxId") && i < info_["activityBox"].size(); ++i)
    if (info_["activityBox"][i]["boxId"] == reply["boxId"])
      info_.at("activityBox").at(i).set("alreadyGetAward", true);
  const int64_t category = reply.has("category") ? reply["category"].toInt() : 0;
  if (category >= Daily && category <= Master)
    for (const Value& taskUpdate : reply["seaTaskUpdate"])
      markTaskClaimed(boards_[size_t(category - 1)], taskUpdate["taskId"],
                      taskUpdate["nextTaskInfo"]);
  // Other grow ids in the list are ignored by addPoints().
  addPoints(itemsOf(reply["growId"], reply["growValue"]));
  announceChange();
}

void SeaTaskData::addPoints(const Value& items) {
  for (const Value& item : items) {
    if (item["growId"] == Grow::VOYAGE_POINTS_ID) voyagePoints += item["value"].toInt();
    if (item["growId"] == Grow::ACHIEVEMENT_POINTS_ID) achievementPoints += item["value"].toInt();
  }
}

void SeaTaskData::announceChange() {
  redManager().updateRedState("btnSeaTask", hasClaimableChestOrTask());
  changed();
}

bool SeaTaskData::findMaritimeMissionTaskIsHaveBaoXiangAward() const {
  const Value& chests = info_["activityBox"];
  // A chest that needs 60 can be claimed at an activity of exactly 60.
  return std::ranges::any_of(chests, [this](const Value& chest) {
    return !chest["alreadyGetAward"].toBool() &&
           chest["needSeaDayActivity"].toInt() <= info_["seaDayActivity"].toInt();
  });
}

bool SeaTaskData::findMaritimeMissionTaskIsCanChou() const {
  // Without this check, a missing cost would read as 0 and any number of points would be enough.
  return info_.has("lotteryAwardPlateCost") &&
         voyagePoints >= info_["lotteryAwardPlateCost"].toInt();
}

bool SeaTaskData::hasClaimableChestOrTask() const {
  // A possible draw doesn't light the dot, only a chest or a task does.
  return findMaritimeMissionTaskIsHaveBaoXiangAward() ||
         std::ranges::any_of(boards_, hasClaimableTask);
}
