// The players of a room, its clock, and the messages that it sends.
#include "peer/room/RoomServer.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/file/Files.h"
#include "peer/server/PeerTables.h"

namespace {

// Turns a list of rows into a record with the id as text for its key, so a row can be found
// without a search.
Value byId(const Value& rows) {
  Value rowsById = Value::record();
  for (const Value& row : rows) rowsById.set(row["id"].toText(), row);
  return rowsById;
}

}  // namespace

RoomServer::RoomServer(GameServer& server, int zoneId)
    : zone(zoneId),
      gameServer_(server),
      zoneData_(files().readJson(server.dataFolder + "/room/zones.json")[std::to_string(zoneId)]),
      waves_(files().readJson(server.dataFolder + "/room/waves.json")),
      bots_(files().readJson(server.dataFolder + "/room/guests.json")),
      newsTexts_(files().readJson(server.dataFolder + "/room/news.json")),
      drops_(files().readJson(server.dataFolder + "/room/drops.json")),
      fishKinds_(byId(roomTable("fish"))),
      fishTypes_(roomTable("fish-types")),
      openedAt_(steadySeconds() - server.playerFacts["underWay"].toDouble(
                                      20)),  // in the past, so there are fish already
      randomGenerator_(unsigned(zoneId)),
      waveRandomGenerator_(unsigned(zoneId)) {
  // A seat's number is its index in the array. broadcast() uses it as an index, and leave() keeps
  // it when it clears the rest.
  for (size_t i = 0; i < seats.size(); ++i) seats[i].number = int(i);
  if (server.areVisitsRandom) {
    randomGenerator_.seed(std::random_device()());
    waveRandomGenerator_.seed(std::random_device()());
  }
  // The first wave is planned at age 0. poll() then moves the clock to the present, 20 seconds by
  // default, and at once runs what has been planned for the time before. The guests are planned
  // only after that, so their delays count from now: with three guests, at about 20, 24 and 28
  // seconds.
  playWave();
  poll();
  for (int i = 0; i < gameServer_.playerFacts["guests"].toInt(3); ++i)
    after(4 * i, [this] { addBot(); });
}

// --- The clock ---

void RoomServer::after(double seconds, std::function<void()> callback) {
  // The delay counts from ageMillis_, which during poll() is the time planned for the running
  // call. A call planned for 5000 that runs at 5300 and asks for one more second gets 6000, not
  // 6300, so chains of calls don't drift. Calls planned for the same millisecond run in the order
  // in which they were added.
  plannedCalls_.emplace(ageMillis_ + int64_t(seconds * 1000), std::move(callback));
}

void RoomServer::after(double seconds, const Seat& seat, std::function<void()> callback) {
  // Remembers who sits here now, and drops the call if someone else or nobody has the seat later.
  // The seat is held by reference, so it must be an element of `seats` and not a copy.
  after(seconds, [this, &seat, player = seat.player, callback = std::move(callback)] {
    if (seat.player != player) return;
    // The call comes from the clock and not from a request, so the server must first be told for
    // which player it runs.
    if (!seat.isBot) gameServer_.setCurrentPlayer(player);
    callback();
  });
}

// Calls the planned functions. Each sees the time for which it was planned, even if this is called
// later.
void RoomServer::poll() {
  const auto newAgeMillis = int64_t((steadySeconds() - openedAt_) * 1000);
  // Looks at the first entry anew each time, because a call may plan others. Those that are
  // already due run in this same loop, in order of time.
  while (!plannedCalls_.empty() && plannedCalls_.begin()->first <= newAgeMillis) {
    // The entry is taken out before its function runs, so the function can change the map freely,
    // and it stays alive in the extracted node until it returns.
    auto plannedCall = plannedCalls_.extract(plannedCalls_.begin());
    ageMillis_ = plannedCall.key();
    plannedCall.mapped()();
  }
  ageMillis_ = newAgeMillis;
  // Fish go only after the clock has reached the present: one that starts at 1000 and swims for
  // 5000 is removed once the time is past 6000.
  std::erase_if(fishById, [&](const auto& entry) {
    return entry.second.startTime + entry.second.duration < millisSinceSeasonStart();
  });
  // Most wins are sent to all players, but not a reward or what a player has bought. The win of a
  // weapon is shown at its end.
  for (Seat& seat : seats)
    if (seat.player && !seat.isBot && !seat.activeWeapons.size() &&
        (seat.shownGold != gold(seat) || seat.shownScore != raceScore(seat)))
      sendPlayerToOthers(seat);
}

// --- Players ---

RoomServer::Seat* RoomServer::seatOf(int64_t player) {
  const auto found = std::ranges::find(seats, player, &Seat::player);
  // A free seat has player 0, so without the test of `player` a search for 0 would return an empty
  // seat.
  return player && found != seats.end() ? &*found : nullptr;
}

RoomServer::Seat* RoomServer::firstPlayerSeat() {
  const auto hasRealPlayer = [](const Seat& seat) { return seat.player && !seat.isBot; };
  const auto found = std::ranges::find_if(seats, hasRealPlayer);
  return found == seats.end() ? nullptr : &*found;
}

RoomServer::Seat* RoomServer::enter(int64_t player, int client) {
  // A player who already has a seat keeps it and its state, and only the connection is replaced.
  Seat* seat = seatOf(player);
  if (!seat) {
    const auto isFree = [](const Seat& candidate) { return !candidate.player || candidate.isBot; };
    // The fact names the preferred seat, and the remainder keeps it in range: 6 becomes seat 2. If
    // a real player sits there, the first seat that is free or has a bot is used.
    seat = &seats[size_t(gameServer_.playerFacts["seat"].toInt()) % seats.size()];
    if (!isFree(*seat)) seat = std::ranges::find_if(seats, isFree);
    if (seat == seats.end()) return nullptr;
    // Only a bot can be here, and it makes room for the real player. It has to leave before sit(),
    // so that the others see it go and nothing of its state remains.
    if (seat->player) leave(*seat);
    sit(*seat, player, gameServer_.repliesFromFile("login")["LOGIN_ACKC"]["playerInfo"]["nick"]);
  }
  seat->client = client;
  if (race_ && client) joinRace(*seat);
  return seat;
}

void RoomServer::sit(Seat& seat, int64_t player, const Value& nick) {
  const auto itemCount = [&](const char* name) {
    return gameServer_.inventories[player][idOf(name)];
  };
  // A player gets at least the lowest level of the zone, and it is written back as unlocked: with
  // 3 unlocked in a zone from 10 to 50, it becomes 10. With 100 unlocked the cannon starts at 50,
  // while maxCannonLevel stays 100.
  const int64_t unlockedCannonLevel = std::max(itemCount("KVOR_GUN_LV"), minCannonLevel()),
                skinId = itemCount("KELPORA_CURRENT_GUN");
  gameServer_.inventories[player][idOf("KVOR_GUN_LV")] = unlockedCannonLevel;
  seat.player = player;
  seat.profile = {{"playerId", player},
                  {"seat", seat.number},
                  {"nick", nick},
                  {"headId", itemCount("PLAYER_LOGO")}};
  seat.playerState = {{"seat", seat.number},
                      {"cannonType", skinId ? skinId : idOf("KELPORA_GROW_GUN1")},
                      {"cannonLevel", std::min(unlockedCannonLevel, maxCannonLevel())},
                      {"maxCannonLevel", unlockedCannonLevel},
                      {"cannonPower", 1},
                      {"maxCannonPower", 1},
                      {"useWingId", itemCount("USE_WING_ID")},
                      {"useWingLv", gameServer_.factsOf(player)["wingLevel"].toInt()},
                      {"maxWingLv", itemCount("WING_LV_ID")},
                      {"playerLevel", itemCount("KVOR_PLAYER_LV")},
                      {"vip", itemCount("VIP")}};
  // The new player is left out, because sendEntryMessages() sends him all profiles, his own among
  // them.
  broadcast("ADD_GAME_PLAYER_INFO_ACKC", {{"playerInfoList", Value::list({seat.profile})}}, &seat);
  sendPlayerToOthers(seat);
}

void RoomServer::sendPlayerToOthers(Seat& seat) {
  // Storing what is shown keeps poll() from sending the same record again until the gold or the
  // score changes.
  seat.shownGold = gold(seat);
  seat.shownScore = raceScore(seat);
  broadcast("KVOR_PLAYER_INFO_ACKC", {{"players", Value::list({playerRecordOf(seat)})}}, &seat);
}

void RoomServer::sendEntryMessages(const Seat& seat) {
  Value profiles = Value::list();
  for (const Seat& other : seats)
    if (other.player) profiles.push(other.profile);
  send(seat, "ADD_GAME_PLAYER_INFO_ACKC", {{"playerInfoList", profiles}});
  sendRoomState(seat);
  sendOnlineRewards(seat);
}

void RoomServer::leave(Seat& seat) {
  // The player also gets what is in his unopened eggs. This uses a copy, because opening an egg
  // removes it.
  const Value activeWeapons = seat.activeWeapons;
  for (const Field& weapon : activeWeapons.fields())
    if (weapon.value.has("eggId")) handlers().at("fish_open_egg")(*this, seat, weapon.value);
  // The win of a super weapon is already paid, but only its end would have reported it.
  send(seat, "PUSH_UPDATE_GROW_ACKC",
       {{"growList", Value::list({{{"growId", idOf("GOLD")}, {"value", gold(seat)}}})}});
  // The order matters: the messages and the removal of the bullets still need seat.player, which
  // the last line clears. Clearing it also stops the calls planned for this seat.
  broadcast("OTHER_LEAVE_GAME_ACKC", {{"playerId", seat.player}, {"seat", seat.number}}, &seat);
  std::erase_if(bullets_, [&](const auto& bullet) { return bullet.second.player == seat.player; });
  seat = {.number = seat.number};
}

// --- Messages ---

void RoomServer::send(const Seat& seat, std::string_view messageName, const Value& record) {
  // Bots and players without a connection have client 0, so callers can send to any seat without a
  // check.
  if (!seat.client) return;
  Value copy = record;
  copy.erase(
      gameServer_.playerFacts["without"].toText());  // tests how the game handles a missing field
  gameServer_.push(seat.client, messageName, copy);
}

void RoomServer::sendWithTotals(const Seat& seat, std::string_view messageName,
                                const Value& reply) {
  Value replies = gameServer_.withNewItemCounts({{internedFieldName(messageName), reply}});
  replies.set(messageName, reply);  // animations need the prizes, so no mood removes them
  // Each field becomes a message of its own, in the order of the record.
  for (const Field& field : replies.fields()) send(seat, field.name, field.value);
}

void RoomServer::broadcast(std::string_view messageName, const Value& record,
                           const Seat* excludedSeat) {
  // A message with a seat and its gold already tells the others the new amount. Noting it here
  // keeps poll() from sending the whole player record for the same win.
  if (record.has("seat") && record.has("gold"))
    seats.at(size_t(record["seat"].toInt())).shownGold = record["gold"].toInt();
  for (const Seat& seat : seats)
    if (&seat != excludedSeat) send(seat, messageName, record);
}

Value RoomServer::playerRecordOf(const Seat& seat) {
  // The player already has some energy, but not more than his best cannon can hold.
  const Value bestCannon = roomRow("cannons", "level", inventory(seat)[idOf("KVOR_GUN_LV")]);
  // A best cannon that holds 120 gives 120, and one that holds 1000 gives 300. The best cannon is
  // the highest one unlocked, not the one in use.
  const int64_t energy = std::min<int64_t>(300, bestCannon["maxEnergy"].toInt());
  Value record = seat.playerState;
  record.merge({{"gold", gold(seat)},
                {"energySkill", {{"accEnergy", energy}}},
                {"useTitleType", inventory(seat)[idOf("KVOR_TITLE_TYPE")]},
                {"useHeadFrameType", inventory(seat)[idOf("FrameType")]}});
  for (const auto& [id, count] : inventory(seat)) {
    // Gold has its own field in the record. The other items go into two lists in which equal
    // positions belong together.
    if (id == idOf("GOLD")) continue;
    record.at("goodsType").push(id);
    record.at("goodsValue").push(count);
  }
  return record;
}

void RoomServer::sendRoomState(const Seat& seat) {
  send(seat, "KVOR_INIT_GAME_ACKC",
       {{"curTime", millisSinceSeasonStart()},
        {"onOffJackpot", 1},
        {"onOffEnergySkill", 1},
        {"accEnergyStandard", 1000},
        {"allowedMinCannonLevel", minCannonLevel()},
        {"allowedMaxCannonLevel", maxCannonLevel()},
        {"allowedMinCannonPower", 1},
        {"allowedMaxCannonPower", 1}});
  Value players = Value::list();
  for (const Seat& other : seats)
    if (other.player) players.push(playerRecordOf(other));
  send(seat, "KVOR_PLAYER_INFO_ACKC", {{"players", players}});
  std::vector<Fish> allFish;
  for (const auto& [id, oneFish] : fishById) allFish.push_back(oneFish);
  sendFish(seat, allFish);
  for (const Seat& other : seats)
    for (const Field& field : other.activeWeapons.fields()) {
      // For a weapon that should have fired while the player was away.
      constexpr int64_t kMinFireDelayMillis = 1000;
      // Works on a copy, because the times in the seat must stay absolute for the next player who
      // enters.
      Value weapon = field.value;
      // The message wants the time since the shot: fired at 12000 and now 15000 gives 3000.
      if (weapon.has("shootTime"))
        weapon.set("shootTime", ageMillis() - weapon["shootTime"].toInt());
      // Here it is the time that is left: due at 18000 and now 15000 gives 3000. If it was due at
      // 14000, the result of -1000 is raised to 1000.
      if (weapon.has("residueTime"))
        weapon.set("residueTime",
                   std::max(kMinFireDelayMillis, weapon["residueTime"].toInt() - ageMillis()));
      // Cuts off "#" and the id, which only keep several weapons of a player apart. A name without
      // "#" is sent whole, because substr() accepts the npos that find() then returns.
      send(seat, field.name.substr(0, field.name.find('#')), weapon);
    }
  send(seat, "KVOR_ELIMINATE_LIST_ACKC", {{"cardList", palaceCards}});
}

Value RoomServer::placeholderValues(const Seat& seat) {
  Value values{{"seat", seat.number},
               {"playerId", seat.player},
               {"gold", gold(seat)},
               {"level", cannonLevel(seat)},
               {"time", millisSinceSeasonStart()}};
  for (const auto& [id, oneFish] : fishById)
    if (oneFish.startTime <= millisSinceSeasonStart())
      values.at("fish").set(std::to_string(oneFish.kindId), id);
  return values;
}

// --- Requests ---

RoomServer::Handlers& RoomServer::handlerRegistry() {
  // Created at the first call, because globals in other files register their handlers during
  // start-up, and the order among files isn't fixed. A plain global might not exist yet.
  static Handlers registeredHandlers;
  return registeredHandlers;
}

bool RoomServer::registerHandlers(const Handlers& newHandlers) {
  // insert() keeps an entry that is already there, so the first handler registered for a name
  // wins. The keys are only views, so the names must live as long as the program, as literals do.
  handlerRegistry().insert(newHandlers.begin(), newHandlers.end());
  // The result carries no information. It lets a global constant be initialised with this call.
  return true;
}
