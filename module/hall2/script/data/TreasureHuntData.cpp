/*
 * Keeps the server's latest replies on score rewards and ancient seals, and patches single entries
 * after a claim or an exploration. Both setters and both change methods end in announceChange,
 * which works out one red dot from the two records together.
 */
#include "module/hall2/script/data/TreasureHuntData.h"

#include <algorithm>

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"

namespace {

// The entry of this kind of torpedo in a list of the record; null if there is none.
Value* entryOf(Value& record, const char* listField, const Value& torpedoType) {
  // The result points into the record itself, so a change made through it alters the stored reply.
  for (size_t i = 0; i < record[listField].size(); ++i)
    if (record[listField][i]["torpedoTypeId"] == torpedoType) return &record.at(listField).at(i);
  return nullptr;
}

}  // namespace

void TreasureHuntData::setTreasureHuntCampRankMsg(const Value& reply) {
  scoreRewards_ = reply;
  announceChange();
}

void TreasureHuntData::changeTreasureHuntCampRankMsg(Value reply) {
  // Marks only the awards whose ids the reply lists. For an unknown torpedo type nothing is
  // marked, but listeners are still told.
  if (Value* entry = entryOf(scoreRewards_, "finalistAwardDatas", reply["torpedoTypeId"]))
    for (size_t i = 0; i < (*entry)["configs"].size(); ++i)
      if (reply["finalistIds"].contains((*entry)["configs"][i]["id"]))
        entry->at("configs").at(i).set("alreadyReceiveAwardState", true);
  announceChange();
}

bool TreasureHuntData::checkTreasureHuntCampRankRedPoint() const {
  // With a dayMaxScore of 500, an unclaimed award with condition 300 or 500 lights the dot, and
  // one with 800 doesn't.
  for (const Value& entry : scoreRewards_["finalistAwardDatas"])
    for (const Value& award : entry["configs"])
      if (!award["alreadyReceiveAwardState"].toBool() && entry.has("dayMaxScore") &&
          award.has("condition") && award["condition"].toInt() <= entry["dayMaxScore"].toInt())
        return true;
  return false;
}

void TreasureHuntData::setTreasureAncientSealMsg(const Value& reply) {
  seals_ = reply;
  announceChange();
}

void TreasureHuntData::changeTreasureAncientSealMsg(Value reply) {
  constexpr int kStarted = 1;
  // A reply without exploreType counts as 0 and so ends the exploration. Values other than 0 and 1
  // leave exploreState as it was.
  const int64_t exploreType = reply.has("exploreType") ? reply["exploreType"].toInt() : 0;
  if (Value* entry = entryOf(seals_, "exploreCountDatas", reply["torpedoTypeId"])) {
    if (exploreType == 0) entry->set("exploreState", false);
    if (exploreType == kStarted) entry->set("exploreState", true);
    if (reply.has("alreadyExploreCount"))
      entry->set("alreadyExploreCount", reply["alreadyExploreCount"]);
  }
  announceChange();
}

bool TreasureHuntData::checkTreasureAncientSealRedPoint() const {
  const Value& sealStates = seals_["exploreCountDatas"];
  return std::ranges::any_of(sealStates,
                             [](const Value& seal) { return seal["exploreState"].toBool(); });
}

void TreasureHuntData::announceChange() {
  const bool hasRedDot = checkTreasureHuntCampRankRedPoint() || checkTreasureAncientSealRedPoint();
  // Set before the signal, so that listeners already find the new value.
  data().switches.changeFuncsValue("torpenotreasure", hasRedDot ? 2 : 1);
  changed();
}
