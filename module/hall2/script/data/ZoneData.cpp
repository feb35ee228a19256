#include "module/hall2/script/data/ZoneData.h"

#include <algorithm>

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/TaskBoard.h"

void ZoneData::keep(std::string_view name, const Value& record) {
  // Nothing new redraws nothing: a finger may be down on it.
  if (record.isNull() || record == get(name)) return;
  records_.set(name, record);
  changed();
}

void ZoneData::setNWMHTQFLInfoMsg(const Value& reply) {
  wishes_ = reply;
  if (wishes_.has("taskInfo")) wishes_.set("taskInfo", orderedTasks(wishes_["taskInfo"]));
  changed();
}

void ZoneData::changeNWMHTQFLTaskInfo(const Value& reply) {
  if (wishes_.isNull()) return;
  if (reply.has("curWishCoin")) wishes_.set("curWishCoin", reply["curWishCoin"]);
  for (const Value& id : reply["taskIds"]) finishTask(wishes_.at("taskInfo"), id);
  for (const Value& sum : reply["wishSums"])
    if (!wishes_["receiveWishSum"].contains(sum)) wishes_.at("receiveWishSum").push(sum);
  changed();
}

bool ZoneData::hasWishTask() const { return hasClaimable(wishes_["taskInfo"]); }

bool ZoneData::hasWishStage() const {
  const Value& stages = wishes_["taskTotalInfo"];
  return std::ranges::any_of(stages, [this](const Value& stage) {
    return stage.has("wishSum") && stage["wishSum"].toInt() <= wishes_["curWishCoin"].toInt() &&
           !wishes_["receiveWishSum"].contains(stage["wishSum"]);
  });
}

bool ZoneData::checkWuLingZhiLiCanGetAward() const {
  const Value &power = get("spiritPower"), &ids = power["consumeGrowId"],
              &counts = power["consumeGrowValue"];
  if (ids.empty() || counts.size() < ids.size()) return false;
  for (size_t i = 0; i < ids.size(); ++i)
    if (data().player.grow(int(ids[i].toInt())) < counts[i].toInt()) return false;
  return true;
}
