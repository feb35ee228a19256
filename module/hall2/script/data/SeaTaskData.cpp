#include "module/hall2/script/data/SeaTaskData.h"

#include <algorithm>

#include "module/hall2/script/data/TaskBoard.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/utils/Items.h"

void SeaTaskData::setMaritimeMissionInfoMsg(const Value& reply) {
  info_ = reply;
  boards_.fill(Value::list());
  for (const Value& task : reply["taskInfo"]) {
    const int64_t category = task["category"].toInt();
    if (category >= Daily && category <= Master) boards_[size_t(category - 1)].push(task);
  }
  for (Value& board : boards_) board = orderedTasks(board);
  points = achievement = 0;
  addPoints(itemsOf(reply["seaGrowId"], reply["seaGrowValue"]));
  announce();
}

void SeaTaskData::changeMaritimeMissionTaskInfo(Value reply) {
  if (info_.isNull()) return;
  if (reply.has("seaDayActivity")) info_.set("seaDayActivity", reply["seaDayActivity"]);
  for (size_t i = 0; reply.has("boxId") && i < info_["activityBox"].size(); ++i)
    if (info_["activityBox"][i]["boxId"] == reply["boxId"])
      info_.at("activityBox").at(i).set("alreadyGetAward", true);
  const int64_t category = reply.has("category") ? reply["category"].toInt() : 0;
  if (category >= Daily && category <= Master)
    for (const Value& update : reply["seaTaskUpdate"])
      finishTask(boards_[size_t(category - 1)], update["taskId"], update["nextTaskInfo"]);
  addPoints(itemsOf(reply["growId"], reply["growValue"]));
  announce();
}

void SeaTaskData::addPoints(const Value& items) {
  constexpr int kPointsId = 1001037, kAchievementId = 1001038;
  for (const Value& item : items) {
    if (item["growId"] == kPointsId) points += item["value"].toInt();
    if (item["growId"] == kAchievementId) achievement += item["value"].toInt();
  }
}

void SeaTaskData::announce() {
  redManager().updateRedState("btnSeaTask", hasAward());
  changed();
}

bool SeaTaskData::findMaritimeMissionTaskIsHaveBaoXiangAward() const {
  const Value& chests = info_["activityBox"];
  return std::ranges::any_of(chests, [this](const Value& chest) {
    return !chest["alreadyGetAward"].toBool() &&
           chest["needSeaDayActivity"].toInt() <= info_["seaDayActivity"].toInt();
  });
}

bool SeaTaskData::findMaritimeMissionTaskIsCanChou() const {
  return info_.has("lotteryAwardPlateCost") && points >= info_["lotteryAwardPlateCost"].toInt();
}

bool SeaTaskData::hasAward() const {
  return findMaritimeMissionTaskIsHaveBaoXiangAward() || std::ranges::any_of(boards_, hasClaimable);
}
