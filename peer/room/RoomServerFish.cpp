// The fish of a room: the waves in which they appear, the messages about them, and the catches.
#include <algorithm>

#include "peer/room/ItemExchange.h"

namespace {

constexpr double kStartDelay = 3;         // s from the message about a fish to its start
constexpr double kPayoutFraction = 0.95;  // the part of the price of shots that players win back

// Pays the coins for a fish. For some types a part of its value goes into the lottery.
void pay(RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish,
         const char* message, Value record = Value::record()) {
  const int64_t value = room.fishValue(fish, seat);
  room.gold(seat) += int64_t(double(value) * room.paidFraction(fish));
  room.drop(seat, fish, record);
  record.merge({{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"bulletLevel", RoomServer::level(seat)},
                {"fishId", Value::list({fish.id})}});
  room.broadcast(message, record);
}

Value rowOf(const RoomServer::Fish& fish) {
  return {{"fishId", fish.id}, {"kindId", fish.kind}, {"aiId", fish.path},
          {"x", fish.x},       {"y", fish.y},         {"activedTime", fish.startTime}};
}

// Messages with many fish have a list for each field. This adds one fish to the lists.
void addRow(Value& lists, const Value& row) {
  for (const Field& field : row.fields()) lists.at(field.name).push(field.value);
}

const bool catches = RoomServer::registerCatches({
    {"EFT_Normal",
     [](RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish) {
       pay(room, seat, fish, "KVOR_FISH_CATCH_ACKC", room.scoreInRace(seat, room.points(fish)));
     }},
    {"EFT_Boss",
     [](RoomServer& room, RoomServer::Seat& seat, const RoomServer::Fish& fish) {
       Value record = room.scoreInRace(seat, room.points(fish));
       record.set("bossType", 1);
       pay(room, seat, fish, "KVOR_BOSS_FISH_CATCH_ACKC", record);
     }},
});

}  // namespace

RoomServer::Catches& RoomServer::allCatches() {
  static Catches registered;
  return registered;
}

bool RoomServer::registerCatches(const Catches& newCatches) {
  allCatches().insert(newCatches.begin(), newCatches.end());
  return true;
}

std::string RoomServer::type(const Fish& fish) const {
  return kinds_[std::to_string(fish.kind)]["type"].toText("EFT_Normal");
}

int64_t RoomServer::points(const Fish& fish) const {
  return kinds_[std::to_string(fish.kind)]["point"].toInt(10);
}

// Some fish win more than their points, because they take others with them or start a bonus game.
double RoomServer::averageWin(const Fish& fish) const {
  static const std::map<std::string_view, double> kTimes{
      {"EFT_ElectricEel", 3.5}, {"EFT_Bomb", 1.8},       {"EFT_GoldenEggs", 3.75},
      {"EFT_BlackHole", 2},     {"EFT_Cornucopia", 1.8}, {"longtaizi", 1.6},
      {"longwang", 16},         {"jinjielongwang", 18},  {"sgcl", 4.75}};
  auto more = kTimes.find(kinds_[std::to_string(fish.kind)]["name"].toText());
  if (more == kTimes.end()) more = kTimes.find(type(fish));
  return double(points(fish)) * (more == kTimes.end() ? 1 : more->second);
}

double RoomServer::paidFraction(const Fish& fish) const {
  return types_[type(fish)]["share"].toDouble(1);
}

// --- Waves ---

// A round: five common waves, then one with the zone's boss, then a season. They are chosen at
// random, but each zone always has the same order.
Value RoomServer::newRound() {
  Value round = Value::list();
  for (int i = 0; i < 5; ++i) round.push(nextOf("common", waves_["common"]));
  round.push(nextOf("bosses", waves_["bosses"]));
  round.push(nextOf("seasons", waves_["seasons"]));
  return round;
}

// The entries of a list take turns in random order: each comes once before any is repeated. The two
// halves are mixed separately from then on, so that nothing comes again too soon.
Value RoomServer::nextOf(const std::string& list, const Value& entries) {
  Turns& turns = turns_[list];
  std::vector<Value>& order = turns.order;
  if (order.empty()) {
    order.assign(entries.begin(), entries.end());
    std::ranges::shuffle(order, waveRandomGenerator_);
  } else if (turns.next == order.size()) {
    const auto middle = order.begin() + ptrdiff_t(order.size() / 2);
    std::shuffle(order.begin(), middle, waveRandomGenerator_);
    std::shuffle(middle, order.end(), waveRandomGenerator_);
    turns.next = 0;
  }
  return order[turns.next++];
}

bool RoomServer::hasSpecialFish() const {
  return std::ranges::any_of(fish, [this](const auto& entry) {
    const Fish& oneFish = entry.second;
    return type(oneFish) != "EFT_Normal" && oneFish.startTime + oneFish.duration >= time();
  });
}

// Starts the next wave. A season waits until the boss and the other special fish have left. Then it
// removes all fish, sets the clock to 0 and sends a news text. Its fish are sent in groups.
void RoomServer::playWave() {
  if (round_.empty()) round_ = newRound();
  const Value wave = round_[0];
  const bool season = wave["season"].toBool();
  if (season && hasSpecialFish()) return after(1, [this] { playWave(); });
  round_.eraseAt(0);
  if (season) {
    fish.clear();
    bullets_.clear();
    seasonStart_ = time_;
    broadcast("KVOR_SCENE_CHANGE_ACKC", Value::record());
    broadcast("BROADCAST_ACKC",
              {{"broadcastList", Value::list({Value{{"text", nextOf("news", news_)}}})}});
  }
  std::vector<Fish> common;
  Value groups = Value::list();
  for (Value row : wave["fish"]) {
    const std::string list = row["kind"].toText();  // "own" or "boss", or the number of a kind
    if (!row.has("path")) row.set("path", nextOf("ways", waves_["ways"]));
    Value group = Value::record();
    for (int i = 0; i < row["count"].toInt(1); ++i) {
      if (zoneData_.has(list)) row.set("kind", nextOf(list, zoneData_[list]));
      const double at = row["at"].toDouble() + i * row["every"].toDouble();
      // The game announces special fish as soon as it knows them. So they are sent one by one.
      if (type({.kind = int(row["kind"].toInt())}) != "EFT_Normal") {
        after(at, [this, row] {
          const Fish oneFish = createFish(row, kStartDelay);
          for (const Seat& seat : seats) sendFish(seat, {oneFish});
        });
        continue;
      }
      common.push_back(createFish(row, kStartDelay + at));
      addRow(group, rowOf(common.back()));
    }
    groups.push(group);
  }
  if (season)
    broadcast("KVOR_FISH_SEASON_ACKC", {{"kvorGroup", groups}});
  else
    for (const Seat& seat : seats) sendFish(seat, common);
  after(wave["seconds"].toDouble(), [this] { playWave(); });
}

// Creates a fish that starts after this time, in seconds.
RoomServer::Fish RoomServer::createFish(const Value& row, double after) {
  const FishPath& path = paths_.getPath(int(row["path"].toInt()));
  const Vec2 from = path.start() + Vec2{0, float(randomBetween(-1, 1) * row["spread"].toDouble())};
  Fish oneFish{.id = lastFish_ + 1,
               .kind = int(row["kind"].toInt()),
               .path = int(row["path"].toInt()),
               .formation = int(row["formation"].toInt()),
               .members = int(row["members"].toInt(1)),
               .x = int64_t(100 * from.x),
               .y = int64_t(100 * from.y),
               .startTime = time() + int64_t(after * 1000),
               .duration = int64_t(1000 * path.duration())};
  lastFish_ += oneFish.members;
  return fish[oneFish.id] = oneFish;
}

// Common fish are sent in one list and those with a type in another. Each gold fish has its own
// message.
void RoomServer::sendFish(const Seat& seat, const std::vector<Fish>& newFish) {
  Value common = Value::record(), typed = Value::record();
  for (const Fish& oneFish : newFish) {
    const std::string type = this->type(oneFish);
    const int64_t swumMillis = std::max<int64_t>(0, time() - oneFish.startTime);
    Value row = rowOf(oneFish);
    row.merge({{"aiTime", swumMillis}, {"excutedTime", swumMillis}});
    if (type == "EFT_Gold") {
      for (int i = 0; i < oneFish.members; ++i) {
        row.at("childID").push(oneFish.id + i);
        row.at("childKindId").push(oneFish.kind);
      }
      row.set("formationId", oneFish.formation);
      send(seat, "KVOR_CREATE_GOLD_FISH_ACKC", row);
      continue;
    }
    if (type != "EFT_Normal") row.set("type", idOf(type));
    addRow(type == "EFT_Normal" ? common : typed, row);
  }
  if (common.size()) send(seat, "KVOR_CREATE_FISH_ACKC", common);
  if (typed.size()) send(seat, "KVOR_CREATE_TYPE_FISH_ACKC", typed);
}

// The fish appears on the left of the room and slowly crosses it, so that the player can shoot at
// it for more than 15 seconds.
RoomServer::Fish RoomServer::summon(const Value& kind, double after) {
  constexpr int kSlowPath = 21, kVisibleMillis = 20'000;
  Fish& oneFish = fish[createFish({{"kind", kind}, {"path", kSlowPath}}, after).id];
  oneFish.duration = kVisibleMillis;
  oneFish.x = 24'000;
  oneFish.y = 36'000;
  Value row = rowOf(oneFish), lists = Value::record();
  if (type(oneFish) == "EFT_Gold") {
    row.merge(
        {{"childID", Value::list({oneFish.id})}, {"childKindId", Value::list({oneFish.kind})}});
    broadcast("KVOR_CREATE_SUMMON_FISH_ACKC", {{"goldFish", row}});
  } else {
    row.set("type", idOf(type(oneFish)));
    addRow(lists, row);
    broadcast("KVOR_CREATE_SUMMON_FISH_ACKC", {{"bossFish", lists}});
  }
  return oneFish;
}

// --- Shots and catches ---

const CannonSkin& RoomServer::skin(const Seat& seat) const {
  return skins_.equipped(int(seat.record["cannonType"].toInt()));
}

double RoomServer::multiple(const Seat& seat, int prop) const {
  const int wing = int(seat.record["useWingId"].toInt()),
            wingLevel = int(seat.record["useWingLv"].toInt());
  return skin(seat).shots(prop).multiple(isForCoins() ? wings_.surcharge(wing, wingLevel) : 0);
}

int64_t RoomServer::cost(const Seat& seat, int prop) const {
  if (!isForCoins()) return 0;
  return roundedUp(level(seat) * seat.record["cannonPower"].toInt(1) * multiple(seat, prop));
}

int RoomServer::createBullet(Seat& seat, int64_t cost, double multiple, int passes) {
  const bool isOut = race_ && !seat.isBot && !inventory(seat)[idOf(race_->bulletsItem)];
  if (gold(seat) < cost || isOut) return 0;
  gold(seat) -= cost;
  bullets_[++lastBullet_] = {seat.player, multiple, passes};
  return lastBullet_;
}

bool RoomServer::shoot(Seat& seat, double angle) {
  const int bullet = createBullet(seat, cost(seat), multiple(seat));
  if (!bullet) return false;
  useBullets(seat);
  broadcast("KVOR_BULLET_CREATE_ACKC",
            {{"seat", seat.number}, {"gold", gold(seat)}, {"bulletId", bullet}, {"angle", angle}});
  return true;
}

void RoomServer::hit(Seat& seat, int fishId, int bulletId) {
  const auto bullet = bullets_.find(bulletId);
  if (bullet == bullets_.end() || bullet->second.player != seat.player) return;
  const double multiple = bullet->second.multiple;
  if (--bullet->second.passes < 0) bullets_.erase(bullet);
  const auto found = fish.find(fishId);
  if (found == fish.end() || found->second.startTime > time()) return;
  if (happens(kPayoutFraction * multiple / averageWin(found->second))) catchFish(seat, fishId);
}

void RoomServer::catchFish(Seat& seat, int fishId) {
  const auto found = fish.extract(fishId);
  if (!found || !seat.player) return;
  const Fish& caught = found.mapped();
  countTask(seat, kCatching, {0, caught.kind});
  if (type(caught) == "EFT_Gold") countTask(seat, kGoldFishOrProp, {1});
  countGoldFish(seat, caught);
  countRaceTask(seat, caught.kind);
  const Catches& registered = allCatches();
  for (const std::string& key : {kinds_[std::to_string(caught.kind)]["name"].toText(), type(caught),
                                 std::string("EFT_Normal")})
    if (registered.contains(key)) return registered.find(key)->second(*this, seat, caught);
}

// Fish drop the items in drops.json, otherwise the item in the picture over them.
void RoomServer::drop(const Seat& seat, const Fish& fish, Value& message, const char* idsField,
                      const char* countsField) {
  const Value& kind = kinds_[std::to_string(fish.kind)];
  Value items = drops_[kind["name"].toText()];
  if (const Value& item = kind["sign"]["item"]; item && !items) items.set(item.toText(), 1);
  for (const Field& item : items.fields())
    addItems(inventory(seat), {{item.name, item.value.toInt()}}, message, idsField, countsField);
}

std::vector<RoomServer::Fish> RoomServer::removeVisibleFish(size_t maxCount) {
  std::vector<Fish> removed;
  for (auto next = fish.begin(); next != fish.end() && removed.size() < maxCount;) {
    const Fish oneFish = next->second;
    const int64_t swumMillis = time() - oneFish.startTime;
    const bool isRemovable =
        swumMillis > 2000 && swumMillis < oneFish.duration && type(oneFish) == "EFT_Normal";
    if (isRemovable) removed.push_back(oneFish);
    next = isRemovable ? fish.erase(next) : std::next(next);
  }
  return removed;
}

void RoomServer::catchKind(Seat& seat, int kind) {
  const auto swims = [&](const auto& entry) {
    return entry.second.kind == kind && entry.second.startTime < time();
  };
  if (const auto found = std::ranges::find_if(fish, swims); found != fish.end())
    return catchFish(seat, found->first);
  Fish& oneFish = fish[createFish({{"kind", kind}}, 0).id];
  oneFish.startTime -= oneFish.duration / 2;
  for (const Seat& other : seats) sendFish(other, {oneFish});
  after(0.5, [this, &seat, kind, id = oneFish.id] {
    // A new season may have removed the fish.
    fish.contains(id) ? catchFish(seat, id) : catchKind(seat, kind);
  });
}
