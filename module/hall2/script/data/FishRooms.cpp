#include "module/hall2/script/data/FishRooms.h"

#include <algorithm>
#include <functional>

#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"

namespace {

constexpr int64_t kShots = 20;           // a player should have gold for this many
constexpr int64_t kCouponLeast = 10000;  // ms of today's time that must be left

const Value kNoRoom;

const Value& recordOf(const Value& rooms, const char* key, int zone) {
  const Value* found =
      std::ranges::find_if(rooms, [&](const Value& room) { return room[key].toInt() == zone; });
  return found == rooms.end() ? kNoRoom : *found;
}

int64_t cannonLevel() { return data().player.grow(Grow::KELPORA_GROW_GUNMAX); }
int64_t gold() { return data().player.grow(Grow::GOLD); }
int64_t vip() { return data().player.grow(Grow::VIP); }

}  // namespace

// --- Races ---

bool FishRace::changeTaskHitFish(int kind) {
  bool counted = false;
  for (const auto& [list, count] :
       {std::pair("taskInfo", "alreadyKillCount"), std::pair("specialFishKillInfo", "killCount")})
    for (size_t i = 0; i < taskInfo[list].size(); ++i) {
      if (taskInfo[list][i]["fishKindId"].toInt() != kind) continue;
      Value& task = taskInfo.at(list).at(i);
      task.set(count, task[count].toInt() + 1);
      counted = true;
      break;
    }
  return counted;
}

bool FishRace::isTaskHitFish(int kind) const {
  return std::ranges::any_of(taskInfo["taskInfo"], [kind](const Value& task) {
    return task["fishKindId"].toInt() == kind &&
           task["alreadyKillCount"].toInt() < task["needKillCount"].toInt();
  });
}

// --- Rooms ---

FishRooms::FishRooms() : zones_(files().readJson("kelpora/res/kelporaconfig/zones.json")) {}

void FishRooms::setClassicRoomData(const Value& reply) {
  const auto listOf = [&reply](const char* name) {
    return reply[name].isList() ? reply[name] : Value::list();
  };
  classic_ = listOf("zoneList");
  conch_ = listOf("conchInfo");
  special_ = listOf("specialInfo");
  if (const Value& coupon = reply["couponInfo"]) classic_.push(coupon);
  if (reply.has("scoreInfo")) scoreRace.roomInfo = reply["scoreInfo"];
  if (reply.has("matchInfo")) goldRace.roomInfo = reply["matchInfo"];
  changed();
}

// The server's records of a room. If several have the same field, the last one is used.
std::vector<const Value*> FishRooms::recordsOf(int zone) const {
  std::vector<const Value*> records;
  for (const Value* rooms : {&classic_, &conch_, &special_})
    if (const Value& room = recordOf(*rooms, "zoneId", zone)) records.push_back(&room);
  for (const FishRace* race : {&goldRace, &scoreRace})
    if (race->roomInfo["zoneId"] == zone) records.push_back(&race->roomInfo);
  return records;
}

const Value& FishRooms::row(int zone) const { return recordOf(zones_, "id", zone); }

FishRooms::Limit FishRooms::limit(int zone, std::string_view field,
                                  std::string_view otherwise) const {
  Value value = row(zone)[otherwise];
  for (const Value* record : recordsOf(zone))
    if (record->has(field)) value = (*record)[field];
  return value.isNull() ? Limit() : value.toInt();
}

bool FishRooms::isOutgrown(int zone) const {
  const Value& at = row(zone)["outgrownAt"];
  return at && cannonLevel() >= at[0].toInt() &&
         data().player.grow(Grow::KVOR_PLAYER_LV) >= at[1].toInt();
}

FishRooms::Entry FishRooms::checkCannon(int zone) const {
  const Limit power = getClassicRoomMinPower(zone);
  if (power && *power <= cannonLevel()) return {.isGo = true};
  const Limit member = getClassicRoomMinVip(zone), memberPower = getClassicRoomVipMinPower(zone);
  if (!isForMembers(zone) || !member || !memberPower) return {.noPower = power.value_or(0)};
  const bool isMember = *member <= vip();
  if (*memberPower <= cannonLevel()) return {.isGo = isMember, .noVip = !isMember};
  return {.noPower = isMember ? *memberPower : power.value_or(0)};
}

FishRooms::Entry FishRooms::checkCanGoToZhiDingRoom(int zone) const {
  const Limit power = getClassicRoomMinPower(zone);
  if (recordOf(conch_, "zoneId", zone)) {
    const Limit least = getClassicRoomMinGold(zone);
    if (!power || !least) return {};
    if (cannonLevel() < *power) return {.noPower = *power};
    if (gold() < *least) return {.noGold = *least};
    return {.isGo = true};
  }
  if (goldRace.roomInfo["zoneId"] == zone || scoreRace.roomInfo["zoneId"] == zone) {
    if (!power) return {};
    if (cannonLevel() < *power) return {.noPower = *power};
    const bool isMember = getClassicRoomMinVip(zone).value_or(0) <= vip();
    return {.isGo = isMember, .noVip = !isMember};
  }
  if (!recordOf(classic_, "zoneId", zone) && !recordOf(special_, "zoneId", zone)) return {};

  const Entry entry = checkCannon(zone);
  const bool hasTime = !isForMembers(zone) || OfferData::getCouponZoneLeftTime() > kCouponLeast;
  return entry.isGo && !hasTime ? Entry{.noTime = true} : entry;
}

int FishRooms::checkQuickEnterGameThing() const {
  // Of the rooms that the cannon level allows and `passes` accepts, the one with the highest
  // required level. If several are equal, the last one.
  const auto best = [this](const std::function<bool(int zone)>& passes) {
    int zone = 0;
    int64_t highest = 0;
    for (const Value& room : classic_) {
      const int id = int(room["zoneId"].toInt());
      const Limit power = getClassicRoomMinPower(id);
      if (isForMembers(id) || isOutgrown(id) || !power || *power > cannonLevel()) continue;
      if (*power < highest || !passes(id)) continue;
      zone = id;
      highest = *power;
    }
    return zone;
  };
  const auto any = [](int) { return true; };
  if (gold() >= kShots * cannonLevel()) return best(any);
  const int affordable = best([this](int zone) {
    const Limit most = getClassicRoomMaxPower(zone);
    return most && kShots * *most <= gold();
  });
  return affordable ? affordable : best(any);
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
  const Value &ids = treasure_["exchangeId"], &left = change["exchangeCount"];
  for (size_t i = 0; i < ids.size() && i < treasure_["exchangeCount"].size(); ++i)
    if (ids[i] == change["exchangeId"] && !left.isNull() && left != kNoLimit &&
        treasure_["exchangeCount"][i] != kNoLimit)
      treasure_.at("exchangeCount").at(i) = left;
  if (change.has("expertState")) treasure_.set("expertState", change["expertState"]);
  changed();
}

int64_t FishRooms::getDragonConchTimes() {
  const PlayerStore& player = data().player;
  return data().csv.getMember(int(vip()))["conthTorpedoCount"].toInt() -
         player.grow(Grow::CONCH_TIMES_ID) + player.grow(Grow::CONCH_TIMES_ADD_ID);
}

int64_t FishRooms::getDragonLastExcTimes() const {
  if (!treasure_.has("maxUseStone")) return 0;
  return std::max<int64_t>(0, treasure_["maxUseStone"].toInt() + getDragonConchTimes() -
                                  data().player.grow(Grow::CONCH_TIMES_ADD_ID));
}
