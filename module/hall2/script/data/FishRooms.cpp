#include "module/hall2/script/data/FishRooms.h"

#include <algorithm>
#include <functional>

#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"

namespace {

constexpr int64_t kMinAffordableShots = 20;      // a player should have gold for this many
constexpr int64_t kMinCouponRoomMillis = 10000;  // of today's time that must be left

const Value kNoRoom;

const Value& findRoom(const Value& rooms, const char* idField, int zoneId) {
  const Value* found = std::ranges::find_if(
      rooms, [&](const Value& room) { return room[idField].toInt() == zoneId; });
  return found == rooms.end() ? kNoRoom : *found;
}

int64_t cannonLevel() { return data().player.count(Grow::KELPORA_GROW_GUNMAX); }
int64_t gold() { return data().player.count(Grow::GOLD); }
int64_t vipLevel() { return data().player.count(Grow::VIP); }

}  // namespace

// --- Races ---

bool FishRace::countCatchForTasks(int fishKind) {
  bool isCounted = false;
  for (const auto& [listField, countField] :
       {std::pair("taskInfo", "alreadyKillCount"), std::pair("specialFishKillInfo", "killCount")})
    for (size_t i = 0; i < taskInfo[listField].size(); ++i) {
      if (taskInfo[listField][i]["fishKindId"].toInt() != fishKind) continue;
      Value& task = taskInfo.at(listField).at(i);
      task.set(countField, task[countField].toInt() + 1);
      isCounted = true;
      break;
    }
  return isCounted;
}

bool FishRace::isNeededForTask(int fishKind) const {
  return std::ranges::any_of(taskInfo["taskInfo"], [fishKind](const Value& task) {
    return task["fishKindId"].toInt() == fishKind &&
           task["alreadyKillCount"].toInt() < task["needKillCount"].toInt();
  });
}

// --- Rooms ---

FishRooms::FishRooms() : zones_(files().readJson("kelpora/res/kelporaconfig/zones.json")) {}

void FishRooms::setClassicRoomData(const Value& reply) {
  const auto listOf = [&reply](const char* name) {
    return reply[name].isList() ? reply[name] : Value::list();
  };
  classicRooms_ = listOf("zoneList");
  conchRooms_ = listOf("conchInfo");
  specialRooms_ = listOf("specialInfo");
  if (const Value& couponRoom = reply["couponInfo"]) classicRooms_.push(couponRoom);
  // In this reply, scoreInfo and matchInfo are the rooms of the two races.
  if (reply.has("scoreInfo")) scoreRace.roomInfo = reply["scoreInfo"];
  if (reply.has("matchInfo")) goldRace.roomInfo = reply["matchInfo"];
  changed();
}

// The server's records of a room. If several have the same field, the last one is used.
std::vector<const Value*> FishRooms::recordsOf(int zoneId) const {
  std::vector<const Value*> records;
  for (const Value* rooms : {&classicRooms_, &conchRooms_, &specialRooms_})
    if (const Value& room = findRoom(*rooms, "zoneId", zoneId)) records.push_back(&room);
  for (const FishRace* race : {&goldRace, &scoreRace})
    if (race->roomInfo["zoneId"] == zoneId) records.push_back(&race->roomInfo);
  return records;
}

const Value& FishRooms::zoneRow(int zoneId) const { return findRoom(zones_, "id", zoneId); }

FishRooms::Limit FishRooms::limit(int zoneId, std::string_view field,
                                  std::string_view fallbackColumn) const {
  Value value = zoneRow(zoneId)[fallbackColumn];
  for (const Value* record : recordsOf(zoneId))
    if (record->has(field)) value = (*record)[field];
  return value.isNull() ? Limit() : value.toInt();
}

bool FishRooms::isLevelTooHigh(int zoneId) const {
  const Value& outgrownLevels = zoneRow(zoneId)["outgrownAt"];
  return outgrownLevels && cannonLevel() >= outgrownLevels[0].toInt() &&
         data().player.count(Grow::KVOR_PLAYER_LV) >= outgrownLevels[1].toInt();
}

FishRooms::EntryCheck FishRooms::checkLevels(int zoneId) const {
  const Limit minCannonLevel = getClassicRoomMinPower(zoneId);
  if (minCannonLevel && *minCannonLevel <= cannonLevel()) return {.canEnter = true};
  const Limit minVipLevel = getClassicRoomMinVip(zoneId),
              vipMinCannonLevel = getClassicRoomVipMinPower(zoneId);
  if (!isCouponRoom(zoneId) || !minVipLevel || !vipMinCannonLevel)
    return {.neededCannonLevel = minCannonLevel.value_or(0)};
  const bool isVip = *minVipLevel <= vipLevel();
  if (*vipMinCannonLevel <= cannonLevel()) return {.canEnter = isVip, .needsVip = !isVip};
  return {.neededCannonLevel = isVip ? *vipMinCannonLevel : minCannonLevel.value_or(0)};
}

FishRooms::EntryCheck FishRooms::checkCanGoToZhiDingRoom(int zoneId) const {
  const Limit minCannonLevel = getClassicRoomMinPower(zoneId);
  if (findRoom(conchRooms_, "zoneId", zoneId)) {
    const Limit minGold = getClassicRoomMinGold(zoneId);
    if (!minCannonLevel || !minGold) return {};
    if (cannonLevel() < *minCannonLevel) return {.neededCannonLevel = *minCannonLevel};
    if (gold() < *minGold) return {.neededGold = *minGold};
    return {.canEnter = true};
  }
  if (goldRace.roomInfo["zoneId"] == zoneId || scoreRace.roomInfo["zoneId"] == zoneId) {
    if (!minCannonLevel) return {};
    if (cannonLevel() < *minCannonLevel) return {.neededCannonLevel = *minCannonLevel};
    const bool isVip = getClassicRoomMinVip(zoneId).value_or(0) <= vipLevel();
    return {.canEnter = isVip, .needsVip = !isVip};
  }
  if (!findRoom(classicRooms_, "zoneId", zoneId) && !findRoom(specialRooms_, "zoneId", zoneId))
    return {};

  const EntryCheck levelCheck = checkLevels(zoneId);
  const bool hasTimeLeft =
      !isCouponRoom(zoneId) || OfferData::getCouponZoneLeftTime() > kMinCouponRoomMillis;
  return levelCheck.canEnter && !hasTimeLeft ? EntryCheck{.isTimeUsedUp = true} : levelCheck;
}

int FishRooms::checkQuickEnterGameThing() const {
  // Of the rooms that the cannon level allows and `isAllowed` accepts, the one with the highest
  // required level. If several are equal, the last one.
  const auto findBestZoneId = [this](const std::function<bool(int zoneId)>& isAllowed) {
    int bestZoneId = 0;
    int64_t highestMinLevel = 0;
    for (const Value& room : classicRooms_) {
      const int zoneId = int(room["zoneId"].toInt());
      const Limit minCannonLevel = getClassicRoomMinPower(zoneId);
      if (isCouponRoom(zoneId) || isLevelTooHigh(zoneId) || !minCannonLevel ||
          *minCannonLevel > cannonLevel())
        continue;
      if (*minCannonLevel < highestMinLevel || !isAllowed(zoneId)) continue;
      bestZoneId = zoneId;
      highestMinLevel = *minCannonLevel;
    }
    return bestZoneId;
  };
  const auto allowAnyRoom = [](int) { return true; };
  if (gold() >= kMinAffordableShots * cannonLevel()) return findBestZoneId(allowAnyRoom);
  const int affordableZoneId = findBestZoneId([this](int zoneId) {
    const Limit maxCannonLevel = getClassicRoomMaxPower(zoneId);
    return maxCannonLevel && kMinAffordableShots * *maxCannonLevel <= gold();
  });
  return affordableZoneId ? affordableZoneId : findBestZoneId(allowAnyRoom);
}

// --- The dragon's treasure ---

void FishRooms::applyItemCounts(const Value& record) {
  if (!record.has("growIds") || !record.has("growValues")) return;
  const Value items = itemsOf(record["growIds"], record["growValues"]);
  data().player.setGrows(items);
  for (const Value& item : items)
    if (item["growId"] == Grow::KVOR_CONCH_ID) treasure_.set("myConch", item["value"]);
}

void FishRooms::setDragonTreasureInfo(const Value& record) {
  treasure_ = record;
  applyItemCounts(record);
  changed();
}

void FishRooms::refreshDragonTreasureInfo(const Value& update) {
  for (const char* field : {"growIds", "growValues", "exchangeId", "exchangeCount", "propId",
                            "propValue", "torpedoConch", "maxUseStone"})
    if (update.has(field)) treasure_.set(field, update[field]);
  applyItemCounts(update);
  changed();
}

void FishRooms::changeDragonTreasureInfo(Value changedFields) {
  if (treasure_.isNull()) return;
  constexpr int kNoLimit = -9;  // in a change of a limited offer it means "unchanged"
  applyItemCounts(changedFields);
  const Value &exchangeIds = treasure_["exchangeId"],
              &exchangesLeft = changedFields["exchangeCount"];
  for (size_t i = 0; i < exchangeIds.size() && i < treasure_["exchangeCount"].size(); ++i)
    if (exchangeIds[i] == changedFields["exchangeId"] && !exchangesLeft.isNull() &&
        exchangesLeft != kNoLimit && treasure_["exchangeCount"][i] != kNoLimit)
      treasure_.at("exchangeCount").at(i) = exchangesLeft;
  if (changedFields.has("expertState")) treasure_.set("expertState", changedFields["expertState"]);
  changed();
}

int64_t FishRooms::getDragonConchTimes() {
  const PlayerStore& player = data().player;
  return data().csv.getMember(int(vipLevel()))["conthTorpedoCount"].toInt() -
         player.count(Grow::CONCH_TIMES_ID) + player.count(Grow::CONCH_TIMES_ADD_ID);
}

int64_t FishRooms::getDragonLastExcTimes() const {
  if (!treasure_.has("maxUseStone")) return 0;
  return std::max<int64_t>(0, treasure_["maxUseStone"].toInt() + getDragonConchTimes() -
                                  data().player.count(Grow::CONCH_TIMES_ADD_ID));
}
