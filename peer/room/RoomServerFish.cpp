// The fish of a room: the waves in which they appear, the messages about them, and the catches.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

constexpr double kStartDelay = 3;         // s from the message about a fish to its start
constexpr double kPayoutFraction = 0.95;  // the part of the price of shots that players win back

// Pays the coins for a fish. For some types a part of its value goes into the lottery.
void payAndReport(RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish,
                  const char* catchMessage, Value record = Value::record()) {
  const int64_t value = room.fishValue(fish, seat);
  room.gold(seat) += int64_t(double(value) * room.paidFraction(fish));
  room.giveDrops(seat, fish, record);
  record.merge({{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"bulletLevel", RoomServer::cannonLevel(seat)},
                {"fishId", Value::list({fish.id})}});
  room.broadcast(catchMessage, record);
}

Value fishRecord(const RoomServer::Fish& fish) {
  return {{"fishId", fish.id}, {"kindId", fish.kindId}, {"aiId", fish.pathId},
          {"x", fish.x},       {"y", fish.y},           {"activedTime", fish.startTime}};
}

// Messages with many fish have a list for each field. This adds one fish to the lists.
void addToLists(Value& lists, const Value& row) {
  for (const Field& field : row.fields()) lists.at(field.name).push(field.value);
}

const bool areCatchesRegistered = RoomServer::registerCatchHandlers({
    {"EFT_Normal",
     [](RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish) {
       payAndReport(room, seat, fish, "KVOR_FISH_CATCH_ACKC",
                    room.giveRacePoints(seat, room.baseValue(fish)));
     }},
    {"EFT_Boss",
     [](RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish) {
       Value record = room.giveRacePoints(seat, room.baseValue(fish));
       record.set("bossType", 1);
       payAndReport(room, seat, fish, "KVOR_BOSS_FISH_CATCH_ACKC", record);
     }},
});

}  // namespace

RoomServer::CatchHandlers& RoomServer::catchHandlerRegistry() {
  static CatchHandlers catchHandlers;
  return catchHandlers;
}

bool RoomServer::registerCatchHandlers(const CatchHandlers& newCatches) {
  catchHandlerRegistry().insert(newCatches.begin(), newCatches.end());
  return true;
}

std::string RoomServer::typeName(const Fish& fish) const {
  return fishKinds_[std::to_string(fish.kindId)]["type"].toText("EFT_Normal");
}

int64_t RoomServer::baseValue(const Fish& fish) const {
  return fishKinds_[std::to_string(fish.kindId)]["point"].toInt(10);
}

// Some fish bring more than their points, because they take others with them or start a bonus game.
double RoomServer::averageWin(const Fish& fish) const {
  static const std::map<std::string_view, double> kWinMultiples{
      {"EFT_ElectricEel", 3.5}, {"EFT_Bomb", 1.8},       {"EFT_GoldenEggs", 3.75},
      {"EFT_BlackHole", 2},     {"EFT_Cornucopia", 1.8}, {"longtaizi", 1.6},
      {"longwang", 16},         {"jinjielongwang", 18},  {"sgcl", 4.75}};
  auto winMultiple = kWinMultiples.find(fishKinds_[std::to_string(fish.kindId)]["name"].toText());
  if (winMultiple == kWinMultiples.end()) winMultiple = kWinMultiples.find(typeName(fish));
  return double(baseValue(fish)) * (winMultiple == kWinMultiples.end() ? 1 : winMultiple->second);
}

double RoomServer::paidFraction(const Fish& fish) const {
  return fishTypes_[typeName(fish)]["share"].toDouble(1);
}

// --- Waves ---

// A round: five common waves, then one with the zone's boss, then a season. They are chosen at
// random, but each zone always has the same order.
Value RoomServer::newWaveRound() {
  Value round = Value::list();
  for (int i = 0; i < 5; ++i) round.push(nextShuffledEntry("common", waves_["common"]));
  round.push(nextShuffledEntry("bosses", waves_["bosses"]));
  round.push(nextShuffledEntry("seasons", waves_["seasons"]));
  return round;
}

// The entries of a list take turns in random order: each comes once before any is repeated. The two
// halves are mixed separately from then on, so that nothing comes again too soon.
Value RoomServer::nextShuffledEntry(const std::string& listName, const Value& entries) {
  ShuffledList& list = shuffledLists_[listName];
  std::vector<Value>& shuffledEntries = list.order;
  if (shuffledEntries.empty()) {
    shuffledEntries.assign(entries.begin(), entries.end());
    std::ranges::shuffle(shuffledEntries, waveRandomGenerator_);
  } else if (list.nextIndex == shuffledEntries.size()) {
    const auto middle = shuffledEntries.begin() + ptrdiff_t(shuffledEntries.size() / 2);
    std::shuffle(shuffledEntries.begin(), middle, waveRandomGenerator_);
    std::shuffle(middle, shuffledEntries.end(), waveRandomGenerator_);
    list.nextIndex = 0;
  }
  return shuffledEntries[list.nextIndex++];
}

bool RoomServer::hasSpecialFish() const {
  return std::ranges::any_of(fishById, [this](const auto& entry) {
    const Fish& oneFish = entry.second;
    return typeName(oneFish) != "EFT_Normal" &&
           oneFish.startTime + oneFish.duration >= millisSinceSeasonStart();
  });
}

// Starts the next wave. A season waits until the boss and the other special fish have left. Then it
// removes all fish, sets the clock to 0 and sends a news text. Its fish are sent in groups.
void RoomServer::playWave() {
  if (nextWaves_.empty()) nextWaves_ = newWaveRound();
  const Value wave = nextWaves_[0];
  const bool isSeason = wave["season"].toBool();
  if (isSeason && hasSpecialFish()) return after(1, [this] { playWave(); });
  nextWaves_.eraseAt(0);
  if (isSeason) {
    fishById.clear();
    bullets_.clear();
    seasonStart_ = ageMillis_;
    broadcast("KVOR_SCENE_CHANGE_ACKC", Value::record());
    broadcast(
        "BROADCAST_ACKC",
        {{"broadcastList", Value::list({Value{{"text", nextShuffledEntry("news", newsTexts_)}}})}});
  }
  std::vector<Fish> commonFish;
  Value groups = Value::list();
  for (Value row : wave["fish"]) {
    // "own" or "boss", or the number of a kind
    const std::string kindOrListName = row["kind"].toText();
    if (!row.has("path")) row.set("path", nextShuffledEntry("ways", waves_["ways"]));
    Value group = Value::record();
    for (int i = 0; i < row["count"].toInt(1); ++i) {
      if (zoneData_.has(kindOrListName))
        row.set("kind", nextShuffledEntry(kindOrListName, zoneData_[kindOrListName]));
      const double secondsIntoWave = row["at"].toDouble() + i * row["every"].toDouble();
      // The game announces special fish as soon as it knows them. So they are sent one by one.
      if (typeName({.kindId = int(row["kind"].toInt())}) != "EFT_Normal") {
        after(secondsIntoWave, [this, row] {
          const Fish oneFish = createFish(row, kStartDelay);
          for (const Seat& seat : seats) sendFish(seat, {oneFish});
        });
        continue;
      }
      commonFish.push_back(createFish(row, kStartDelay + secondsIntoWave));
      addToLists(group, fishRecord(commonFish.back()));
    }
    groups.push(group);
  }
  if (isSeason)
    broadcast("KVOR_FISH_SEASON_ACKC", {{"kvorGroup", groups}});
  else
    for (const Seat& seat : seats) sendFish(seat, commonFish);
  after(wave["seconds"].toDouble(), [this] { playWave(); });
}

// Creates a fish that starts after this time, in seconds.
RoomServer::Fish RoomServer::createFish(const Value& row, double startDelay) {
  const FishPath& path = paths_.getPath(int(row["path"].toInt()));
  const Vec2 startPosition =
      path.startPosition() + Vec2{0, float(randomBetween(-1, 1) * row["spread"].toDouble())};
  Fish oneFish{.id = lastFishId_ + 1,
               .kindId = int(row["kind"].toInt()),
               .pathId = int(row["path"].toInt()),
               .formationId = int(row["formation"].toInt()),
               .memberCount = int(row["members"].toInt(1)),
               .x = int64_t(100 * startPosition.x),
               .y = int64_t(100 * startPosition.y),
               .startTime = millisSinceSeasonStart() + int64_t(startDelay * 1000),
               .duration = int64_t(1000 * path.duration())};
  lastFishId_ += oneFish.memberCount;
  return fishById[oneFish.id] = oneFish;
}

// Common fish are sent in one list and those with a type in another. Each gold fish has its own
// message.
void RoomServer::sendFish(const Seat& seat, const std::vector<Fish>& newFish) {
  Value commonLists = Value::record(), typedLists = Value::record();
  for (const Fish& oneFish : newFish) {
    const std::string type = this->typeName(oneFish);
    const int64_t swumMillis = std::max<int64_t>(0, millisSinceSeasonStart() - oneFish.startTime);
    Value row = fishRecord(oneFish);
    row.merge({{"aiTime", swumMillis}, {"excutedTime", swumMillis}});
    if (type == "EFT_Gold") {
      for (int i = 0; i < oneFish.memberCount; ++i) {
        row.at("childID").push(oneFish.id + i);
        row.at("childKindId").push(oneFish.kindId);
      }
      row.set("formationId", oneFish.formationId);
      send(seat, "KVOR_CREATE_GOLD_FISH_ACKC", row);
      continue;
    }
    if (type != "EFT_Normal") row.set("type", idOf(type));
    addToLists(type == "EFT_Normal" ? commonLists : typedLists, row);
  }
  if (commonLists.size()) send(seat, "KVOR_CREATE_FISH_ACKC", commonLists);
  if (typedLists.size()) send(seat, "KVOR_CREATE_TYPE_FISH_ACKC", typedLists);
}

// The fish appears on the left of the room and slowly crosses it, so that the player can shoot at
// it for more than 15 seconds.
RoomServer::Fish RoomServer::summon(const Value& kindId, double startDelay) {
  constexpr int kSlowPathId = 21, kVisibleMillis = 20'000;
  Fish& oneFish = fishById[createFish({{"kind", kindId}, {"path", kSlowPathId}}, startDelay).id];
  oneFish.duration = kVisibleMillis;
  oneFish.x = 24'000;
  oneFish.y = 36'000;
  Value row = fishRecord(oneFish), lists = Value::record();
  if (typeName(oneFish) == "EFT_Gold") {
    row.merge(
        {{"childID", Value::list({oneFish.id})}, {"childKindId", Value::list({oneFish.kindId})}});
    broadcast("KVOR_CREATE_SUMMON_FISH_ACKC", {{"goldFish", row}});
  } else {
    row.set("type", idOf(typeName(oneFish)));
    addToLists(lists, row);
    broadcast("KVOR_CREATE_SUMMON_FISH_ACKC", {{"bossFish", lists}});
  }
  return oneFish;
}

// Frozen fish stay longer by the duration of the ice. If it is already there, a second player only
// prolongs it.
void RoomServer::freezeFish(int64_t millis) {
  const int64_t previousEnd = std::max(iceEnd_, ageMillis_);
  iceEnd_ = std::max(previousEnd, ageMillis_ + millis);
  for (auto& [id, oneFish] : fishById) oneFish.startTime += iceEnd_ - previousEnd;
}

// --- Shots and catches ---

const CannonSkin& RoomServer::cannonSkin(const Seat& seat) const {
  return skins_.skinOrDefault(int(seat.playerState["cannonType"].toInt()));
}

double RoomServer::shotMultiplier(const Seat& seat, int propId) const {
  const int wingId = int(seat.playerState["useWingId"].toInt()),
            wingLevel = int(seat.playerState["useWingLv"].toInt());
  return cannonSkin(seat).shotRules(propId).costFactor(
      usesCoins() ? wings_.surchargePercent(wingId, wingLevel) : 0);
}

int64_t RoomServer::shotCost(const Seat& seat, int propId) const {
  if (!usesCoins()) return 0;
  return roundedUp(cannonLevel(seat) * seat.playerState["cannonPower"].toInt(1) *
                   shotMultiplier(seat, propId));
}

int RoomServer::createBullet(Seat& seat, int64_t cost, double catchFactor, int passThroughCount) {
  const bool isOutOfBullets = race_ && !seat.isBot && !inventory(seat)[idOf(race_->bulletsItem)];
  if (gold(seat) < cost || isOutOfBullets) return 0;
  gold(seat) -= cost;
  bullets_[++lastBulletId_] = {seat.player, catchFactor, passThroughCount};
  return lastBulletId_;
}

bool RoomServer::shoot(Seat& seat, double angle) {
  const int bulletId = createBullet(seat, shotCost(seat), shotMultiplier(seat));
  if (!bulletId) return false;
  spendRaceBullets(seat);
  broadcast(
      "KVOR_BULLET_CREATE_ACKC",
      {{"seat", seat.number}, {"gold", gold(seat)}, {"bulletId", bulletId}, {"angle", angle}});
  return true;
}

void RoomServer::hit(Seat& seat, int fishId, int bulletId) {
  const auto bullet = bullets_.find(bulletId);
  if (bullet == bullets_.end() || bullet->second.player != seat.player) return;
  const double catchFactor = bullet->second.catchFactor;
  if (--bullet->second.passThroughCount < 0) bullets_.erase(bullet);
  const auto found = fishById.find(fishId);
  if (found == fishById.end()) return;
  if (happens(kPayoutFraction * catchFactor / averageWin(found->second))) catchFish(seat, fishId);
}

void RoomServer::catchFish(Seat& seat, int fishId) {
  const auto found = fishById.extract(fishId);
  if (!found || !seat.player) return;
  const Fish& caughtFish = found.mapped();
  countCatch(seat, caughtFish);
  const CatchHandlers& catchHandlers = catchHandlerRegistry();
  for (const std::string& key : {fishKinds_[std::to_string(caughtFish.kindId)]["name"].toText(),
                                 typeName(caughtFish), std::string("EFT_Normal")})
    if (catchHandlers.contains(key))
      return catchHandlers.find(key)->second(*this, seat, caughtFish);
}

void RoomServer::countCatch(Seat& seat, const Fish& fish) {
  countForLobbyTasks(
      seat, {"fish", fishKinds_[std::to_string(fish.kindId)]["name"].toText(), typeName(fish)});
  // A task with the subtype 0 counts all fish.
  advanceNewPlayerTask(seat, kCatchTask, {0, fish.kindId});
  if (typeName(fish) == "EFT_Gold") advanceNewPlayerTask(seat, kGoldFishOrPropTask, {1});
  countGoldFishForLottery(seat, fish);
  countRaceCatch(seat, fish.kindId);
}

// Fish drop the items in drops.json, otherwise the item in the picture over them.
void RoomServer::giveDrops(const Seat& seat, const Fish& fish, Value& message, const char* idsField,
                           const char* countsField) {
  const Value& kind = fishKinds_[std::to_string(fish.kindId)];
  Value items = drops_[kind["name"].toText()];
  if (const Value& item = kind["sign"]["item"]; item && !items) items.set(item.toText(), 1);
  for (const Field& item : items.fields()) {
    addAndListItems(inventory(seat), {{item.name, item.value.toInt()}}, message, idsField,
                    countsField);
    countForLobbyTasks(seat, {std::string(item.name) + std::to_string(zone)}, item.value.toInt());
  }
}

std::vector<RoomServer::Fish> RoomServer::removeVisibleCommonFish(size_t maxCount) {
  std::vector<Fish> removedFish;
  for (auto entry = fishById.begin(); entry != fishById.end() && removedFish.size() < maxCount;) {
    const Fish oneFish = entry->second;
    // freezeFish() has delayed the start of frozen fish by the rest of the ice.
    const int64_t swumMillis = std::max(iceEnd_, ageMillis_) - seasonStart_ - oneFish.startTime;
    const bool isRemovable =
        swumMillis > 2000 && swumMillis < oneFish.duration && typeName(oneFish) == "EFT_Normal";
    if (isRemovable) removedFish.push_back(oneFish);
    entry = isRemovable ? fishById.erase(entry) : std::next(entry);
  }
  return removedFish;
}

void RoomServer::catchFishOfKind(Seat& seat, int kindId) {
  const auto isWantedFish = [&](const auto& entry) {
    return entry.second.kindId == kindId && entry.second.startTime < millisSinceSeasonStart();
  };
  if (const auto found = std::ranges::find_if(fishById, isWantedFish); found != fishById.end())
    return catchFish(seat, found->first);
  Fish& oneFish = fishById[createFish({{"kind", kindId}}, 0).id];
  oneFish.startTime -= oneFish.duration / 2;
  for (const Seat& other : seats) sendFish(other, {oneFish});
  after(0.5, [this, &seat, kindId, id = oneFish.id] {
    // A new season may have removed the fish.
    fishById.contains(id) ? catchFish(seat, id) : catchFishOfKind(seat, kindId);
  });
}
