// The players of a room, its clock, and the messages that it sends.
#include "peer/room/RoomServer.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/file/Files.h"
#include "peer/PeerTables.h"

namespace {

Value byId(const Value& rows) {
  Value rowsById = Value::record();
  for (const Value& row : rows) rowsById.set(row["id"].toText(), row);
  return rowsById;
}

}  // namespace

RoomServer::RoomServer(GameServer& server, int number)
    : zone(number),
      server_(server),
      zoneData_(files().readJson(server.folder + "/room/zones.json")[std::to_string(number)]),
      waves_(files().readJson(server.folder + "/room/waves.json")),
      bots_(files().readJson(server.folder + "/room/guests.json")),
      news_(files().readJson(server.folder + "/room/news.json")),
      drops_(files().readJson(server.folder + "/room/drops.json")),
      kinds_(byId(roomTable("fish"))),
      types_(roomTable("fish-types")),
      openedAt_(steadySeconds() -
                server.facts["underWay"].toDouble(20)),  // in the past, so there are fish already
      randomGenerator_(unsigned(number)),
      waveRandomGenerator_(unsigned(number)) {
  for (size_t i = 0; i < seats.size(); ++i) seats[i].number = int(i);
  playWave();
  poll();
  for (int i = 0; i < server_.facts["guests"].toInt(3); ++i) after(4 * i, [this] { addBot(); });
}

// --- The clock ---

void RoomServer::after(double seconds, std::function<void()> call) {
  plans_.emplace(time_ + int64_t(seconds * 1000), std::move(call));
}

void RoomServer::after(double seconds, const Seat& seat, std::function<void()> call) {
  after(seconds, [this, &seat, player = seat.player, call = std::move(call)] {
    if (seat.player != player) return;
    if (seat.client) server_.setCurrentPlayer(player);
    call();
  });
}

// Calls the planned functions. Each sees the time for which it was planned, even if this is called
// later.
void RoomServer::poll() {
  const auto now = int64_t((steadySeconds() - openedAt_) * 1000);
  while (!plans_.empty() && plans_.begin()->first <= now) {
    auto plan = plans_.extract(plans_.begin());
    time_ = plan.key();
    plan.mapped()();
  }
  time_ = now;
  std::erase_if(fish, [&](const auto& entry) {
    return entry.second.startTime + entry.second.duration < time();
  });
}

// --- Players ---

RoomServer::Seat* RoomServer::seatOf(int64_t player) {
  const auto found = std::ranges::find(seats, player, &Seat::player);
  return player && found != seats.end() ? &*found : nullptr;
}

RoomServer::Seat* RoomServer::firstPlayer() {
  const auto isPlayed = [](const Seat& seat) { return seat.player && !seat.isBot; };
  const auto found = std::ranges::find_if(seats, isPlayed);
  return found == seats.end() ? nullptr : &*found;
}

RoomServer::Seat* RoomServer::enter(int64_t player, int client) {
  Seat* seat = seatOf(player);
  if (!seat) {
    const auto isFree = [](const Seat& candidate) { return !candidate.player || candidate.isBot; };
    seat = &seats[size_t(server_.facts["seat"].toInt()) % seats.size()];
    if (!isFree(*seat)) seat = std::ranges::find_if(seats, isFree);
    if (seat == seats.end()) return nullptr;
    if (seat->player) leave(*seat);
    sit(*seat, player, server_.repliesFromFile("login")["LOGIN_ACKC"]["playerInfo"]["nick"]);
  }
  seat->client = client;
  if (race_ && client) joinRace(*seat);
  return seat;
}

void RoomServer::sit(Seat& seat, int64_t player, const Value& nick) {
  const auto itemCount = [&](const char* name) { return server_.inventories[player][idOf(name)]; };
  const int64_t unlockedLevel = std::max(itemCount("KVOR_GUN_LV"), minCannonLevel()),
                skin = itemCount("KELPORA_CURRENT_GUN");
  server_.inventories[player][idOf("KVOR_GUN_LV")] = unlockedLevel;
  seat.player = player;
  seat.person = {{"playerId", player},
                 {"seat", seat.number},
                 {"nick", nick},
                 {"headId", itemCount("PLAYER_LOGO")}};
  seat.record = {{"seat", seat.number},
                 {"cannonType", skin ? skin : idOf("KELPORA_GROW_GUN1")},
                 {"cannonLevel", std::min(unlockedLevel, maxCannonLevel())},
                 {"maxCannonLevel", unlockedLevel},
                 {"cannonPower", 1},
                 {"maxCannonPower", 1},
                 {"useWingId", itemCount("USE_WING_ID")},
                 {"useWingLv", server_.factsOf(player)["wingLevel"].toInt()},
                 {"maxWingLv", itemCount("WING_LV_ID")},
                 {"playerLevel", itemCount("KVOR_PLAYER_LV")},
                 {"vip", itemCount("VIP")}};
  broadcast("ADD_GAME_PLAYER_INFO_ACKC", {{"playerInfoList", Value::list({seat.person})}}, &seat);
  broadcast("KVOR_PLAYER_INFO_ACKC", {{"players", Value::list({recordOf(seat)})}}, &seat);
}

void RoomServer::welcome(const Seat& seat) {
  Value people = Value::list();
  for (const Seat& other : seats)
    if (other.player) people.push(other.person);
  send(seat, "ADD_GAME_PLAYER_INFO_ACKC", {{"playerInfoList", people}});
  sendState(seat);
  sendOnlineRewards(seat);
}

void RoomServer::leave(Seat& seat) {
  broadcast("OTHER_LEAVE_GAME_ACKC", {{"playerId", seat.player}, {"seat", seat.number}}, &seat);
  std::erase_if(bullets_, [&](const auto& bullet) { return bullet.second.player == seat.player; });
  seat = {.number = seat.number};
}

// --- Messages ---

void RoomServer::send(const Seat& seat, std::string_view message, const Value& record) {
  if (!seat.client) return;
  Value copy = record;
  copy.erase(server_.facts["without"].toText());  // tests how the game handles a missing field
  server_.push(seat.client, message, copy);
}

void RoomServer::sendWithTotals(const Seat& seat, std::string_view message, const Value& reply) {
  Value replies = server_.withTotals({{fieldName(message), reply}});
  replies.set(message, reply);  // animations need the prizes, so no mood removes them
  for (const Field& field : replies.fields()) send(seat, field.name, field.value);
}

void RoomServer::broadcast(std::string_view message, const Value& record, const Seat* except) {
  for (const Seat& seat : seats)
    if (&seat != except) send(seat, message, record);
}

Value RoomServer::recordOf(const Seat& seat) {
  // The player already has some energy, but not more than his best cannon can hold.
  const Value cannon = roomRow("cannons", "level", inventory(seat)[idOf("KVOR_GUN_LV")]);
  const int64_t energy = std::min<int64_t>(300, cannon["maxEnergy"].toInt());
  Value record = seat.record;
  record.merge({{"gold", gold(seat)},
                {"energySkill", {{"accEnergy", energy}}},
                {"useTitleType", inventory(seat)[idOf("KVOR_TITLE_TYPE")]},
                {"useHeadFrameType", inventory(seat)[idOf("FrameType")]}});
  for (const auto& [id, count] : inventory(seat)) {
    if (id == idOf("GOLD")) continue;
    record.at("goodsType").push(id);
    record.at("goodsValue").push(count);
  }
  return record;
}

void RoomServer::sendState(const Seat& seat) {
  send(seat, "KVOR_INIT_GAME_ACKC",
       {{"curTime", time()},
        {"onOffJackpot", 1},
        {"onOffEnergySkill", 1},
        {"accEnergyStandard", 1000},
        {"allowedMinCannonLevel", minCannonLevel()},
        {"allowedMaxCannonLevel", maxCannonLevel()},
        {"allowedMinCannonPower", 1},
        {"allowedMaxCannonPower", 1}});
  Value players = Value::list();
  for (const Seat& other : seats)
    if (other.player) players.push(recordOf(other));
  send(seat, "KVOR_PLAYER_INFO_ACKC", {{"players", players}});
  std::vector<Fish> allFish;
  for (const auto& [id, oneFish] : fish) allFish.push_back(oneFish);
  sendFish(seat, allFish);
  for (const Seat& other : seats)
    for (const Field& field : other.weapons.fields()) {
      constexpr int64_t kMinFireMillis = 1000;  // if a weapon was due while the player was away
      Value weapon = field.value;
      if (weapon.has("shootTime")) weapon.set("shootTime", age() - weapon["shootTime"].toInt());
      if (weapon.has("residueTime"))
        weapon.set("residueTime", std::max(kMinFireMillis, weapon["residueTime"].toInt() - age()));
      send(seat, field.name.substr(0, field.name.find('#')), weapon);
    }
  send(seat, "KVOR_ELIMINATE_LIST_ACKC", {{"cardList", cards}});
}

Value RoomServer::facts(const Seat& seat) {
  Value values{{"seat", seat.number},
               {"playerId", seat.player},
               {"gold", gold(seat)},
               {"level", level(seat)},
               {"time", time()}};
  for (const auto& [id, oneFish] : fish)
    if (oneFish.startTime <= time()) values.at("fish").set(std::to_string(oneFish.kind), id);
  return values;
}

// --- Requests ---

RoomServer::Handlers& RoomServer::allHandlers() {
  static Handlers registered;
  return registered;
}

bool RoomServer::registerHandlers(const Handlers& newHandlers) {
  allHandlers().insert(newHandlers.begin(), newHandlers.end());
  return true;
}
