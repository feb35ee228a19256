#include "module/hall2/script/data/FishRooms.h"

#include <algorithm>
#include <functional>

#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"

namespace {

constexpr int64_t kMinShots = 20;            // a player should have gold for this many
constexpr int64_t kMinCouponMillis = 10000;  // of today's time that must be left

const Value kNoRoom;

const Value& recordOf(const Value& rooms, const char* idField, int zone) {
  const Value* found =
      std::ranges::find_if(rooms, [&](const Value& room) { return room[idField].toInt() == zone; });
  return found == rooms.end() ? kNoRoom : *found;
}

int64_t cannonLevel() { return data().player.grow(Grow::KELPORA_GROW_GUNMAX); }
int64_t gold() { return data().player.grow(Grow::GOLD); }
int64_t vipLevel() { return data().player.grow(Grow::VIP); }

}  // namespace

// --- Races ---

bool FishRace::changeTaskHitFish(int fishKind) {
  bool isCounted = false;
  for (const auto& [list, countField] :
       {std::pair("taskInfo", "alreadyKillCount"), std::pair("specialFishKillInfo", "killCount")})
    for (size_t i = 0; i < taskInfo[list].size(); ++i) {
      if (taskInfo[list][i]["fishKindId"].toInt() != fishKind) continue;
      Value& task = taskInfo.at(list).at(i);
      task.set(countField, task[countField].toInt() + 1);
      isCounted = true;
      break;
    }
  return isCounted;
}

bool FishRace::isTaskHitFish(int fishKind) const {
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
  if (reply.has("scoreInfo")) scoreRace.roomInfo = reply["scoreInfo"];
  if (reply.has("matchInfo")) goldRace.roomInfo = reply["matchInfo"];
  changed();
}

// The server's records of a room. If several have the same field, the last one is used.
std::vector<const Value*> FishRooms::recordsOf(int zone) const {
  std::vector<const Value*> records;
  for (const Value* rooms : {&classicRooms_, &conchRooms_, &specialRooms_})
    if (const Value& room = recordOf(*rooms, "zoneId", zone)) records.push_back(&room);
  for (const FishRace* race : {&goldRace, &scoreRace})
    if (race->roomInfo["zoneId"] == zone) records.push_back(&race->roomInfo);
  return records;
}

const Value& FishRooms::row(int zone) const { return recordOf(zones_, "id", zone); }

FishRooms::Limit FishRooms::limit(int zone, std::string_view field,
                                  std::string_view fallbackColumn) const {
  Value value = row(zone)[fallbackColumn];
  for (const Value* record : recordsOf(zone))
    if (record->has(field)) value = (*record)[field];
  return value.isNull() ? Limit() : value.toInt();
}

bool FishRooms::isOutgrown(int zone) const {
  const Value& levels = row(zone)["outgrownAt"];
  return levels && cannonLevel() >= levels[0].toInt() &&
         data().player.grow(Grow::KVOR_PLAYER_LV) >= levels[1].toInt();
}

FishRooms::Entry FishRooms::checkCannon(int zone) const {
  const Limit minLevel = getClassicRoomMinPower(zone);
  if (minLevel && *minLevel <= cannonLevel()) return {.canEnter = true};
  const Limit minVip = getClassicRoomMinVip(zone), vipMinLevel = getClassicRoomVipMinPower(zone);
  if (!isCouponRoom(zone) || !minVip || !vipMinLevel)
    return {.neededCannonLevel = minLevel.value_or(0)};
  const bool isVip = *minVip <= vipLevel();
  if (*vipMinLevel <= cannonLevel()) return {.canEnter = isVip, .needsVip = !isVip};
  return {.neededCannonLevel = isVip ? *vipMinLevel : minLevel.value_or(0)};
}

FishRooms::Entry FishRooms::checkCanGoToZhiDingRoom(int zone) const {
  const Limit minLevel = getClassicRoomMinPower(zone);
  if (recordOf(conchRooms_, "zoneId", zone)) {
    const Limit minGold = getClassicRoomMinGold(zone);
    if (!minLevel || !minGold) return {};
    if (cannonLevel() < *minLevel) return {.neededCannonLevel = *minLevel};
    if (gold() < *minGold) return {.neededGold = *minGold};
    return {.canEnter = true};
  }
  if (goldRace.roomInfo["zoneId"] == zone || scoreRace.roomInfo["zoneId"] == zone) {
    if (!minLevel) return {};
    if (cannonLevel() < *minLevel) return {.neededCannonLevel = *minLevel};
    const bool isVip = getClassicRoomMinVip(zone).value_or(0) <= vipLevel();
    return {.canEnter = isVip, .needsVip = !isVip};
  }
  if (!recordOf(classicRooms_, "zoneId", zone) && !recordOf(specialRooms_, "zoneId", zone))
    return {};

  const Entry entry = checkCannon(zone);
  const bool hasTimeLeft =
      !isCouponRoom(zone) || OfferData::getCouponZoneLeftTime() > kMinCouponMillis;
  return entry.canEnter && !hasTimeLeft ? Entry{.isTimeUsedUp = true} : entry;
}

int FishRooms::checkQuickEnterGameThing() const {
  // Of the rooms that the cannon level allows and `isAllowed` accepts, the one with the highest
  // required level. If several are equal, the last one.
  const auto bestRoom = [this](const std::function<bool(int zone)>& isAllowed) {
    int bestZone = 0;
    int64_t highestLevel = 0;
    for (const Value& room : classicRooms_) {
      const int zone = int(room["zoneId"].toInt());
      const Limit minLevel = getClassicRoomMinPower(zone);
      if (isCouponRoom(zone) || isOutgrown(zone) || !minLevel || *minLevel > cannonLevel())
        continue;
      if (*minLevel < highestLevel || !isAllowed(zone)) continue;
      bestZone = zone;
      highestLevel = *minLevel;
    }
    return bestZone;
  };
  const auto anyRoom = [](int) { return true; };
  if (gold() >= kMinShots * cannonLevel()) return bestRoom(anyRoom);
  const int affordableZone = bestRoom([this](int zone) {
    const Limit maxLevel = getClassicRoomMaxPower(zone);
    return maxLevel && kMinShots * *maxLevel <= gold();
  });
  return affordableZone ? affordableZone : bestRoom(anyRoom);
}

// --- The dragon's treasure ---

void FishRooms::applyGrows(const Value& record) {
  if (!record.has("growIds") || !record.has("growValues")) return;
  const Value items = itemsOf(record["growIds"], record["growValues"]);
  data().player.setGrows(items);
  for (const Value& item : items)
    if (item["growId"] == Grow::KVOR_CONCH_ID) treasure_.set("myConch", item["value"]);
}

void FishRooms::setDragonTreasureInfo(const Value& record) {
  treasure_ = record;
  applyGrows(record);
  changed();
}

void FishRooms::refreshDragonTreasureInfo(const Value& update) {
  for (const char* field : {"growIds", "growValues", "exchangeId", "exchangeCount", "propId",
                            "propValue", "torpedoConch", "maxUseStone"})
    if (update.has(field)) treasure_.set(field, update[field]);
  applyGrows(update);
  changed();
}

void FishRooms::changeDragonTreasureInfo(Value change) {
  if (treasure_.isNull()) return;
  constexpr int kNoLimit = -9;  // in a change of a limited offer it means "unchanged"
  applyGrows(change);
  const Value &ids = treasure_["exchangeId"], &exchangesLeft = change["exchangeCount"];
  for (size_t i = 0; i < ids.size() && i < treasure_["exchangeCount"].size(); ++i)
    if (ids[i] == change["exchangeId"] && !exchangesLeft.isNull() && exchangesLeft != kNoLimit &&
        treasure_["exchangeCount"][i] != kNoLimit)
      treasure_.at("exchangeCount").at(i) = exchangesLeft;
  if (change.has("expertState")) treasure_.set("expertState", change["expertState"]);
  changed();
}

int64_t FishRooms::getDragonConchTimes() {
  const PlayerStore& player = data().player;
  return data().csv.getMember(int(vipLevel()))["conthTorpedoCount"].toInt() -
         player.grow(Grow::CONCH_TIMES_ID) + player.grow(Grow::CONCH_TIMES_ADD_ID);
}

int64_t FishRooms::getDragonLastExcTimes() const {
  if (!treasure_.has("maxUseStone")) return 0;
  return std::max<int64_t>(0, treasure_["maxUseStone"].toInt() + getDragonConchTimes() -
                                  data().player.grow(Grow::CONCH_TIMES_ADD_ID));
}
