// Drills, golden eggs, torpedoes, sky guns, super weapons and the ghost ship. Simulated players use
// theirs after a while.
#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

// The result of one sweep: the ids go to the clients, and the gold is their summed value, already
// paid to the player.
struct CaughtFish {
  Value ids = Value::list();
  int64_t gold = 0;
};

// Removes up to maxCount fish from the room, values them for this seat and pays the sum in one
// step at the end. Callers must therefore not add caught.gold to the balance again, and
// room.gold(seat) includes the win as soon as this returns. The drill counts its fish for the
// tasks, the ghost ship doesn't. With no fish in view the list is empty and the gold is 0.
CaughtFish catchVisibleFish(RoomServer& room, Seat& seat, size_t maxCount, bool countsForTasks) {
  CaughtFish caught;
  for (const auto& fish : room.removeVisibleCommonFish(maxCount)) {
    caught.ids.push(fish.id);
    caught.gold += room.fishValue(fish, seat);
    if (countsForTasks) room.countCatch(seat, fish);
  }
  room.gold(seat) += caught.gold;
  return caught;
}

// Takes one item from the player. Returns false if he has none.
bool takeItem(RoomServer& room, const Seat& seat, int64_t itemId) {
  // A reference, so that the decrement below changes the inventory itself.
  int64_t& count = room.inventory(seat)[int(itemId)];
  if (count <= 0) return false;
  --count;
  return true;
}

// The coins that such a weapon wins in total, whichever fish it hits.
int64_t weaponWin(const Value& itemId) {
  // An id that isn't in this table wins 0. The names are turned into ids by idOf at the
  // comparison, so the table holds no numeric ids.
  constexpr std::pair<const char*, int64_t> kWeaponWins[] = {
      {"TORPEDO_NEW_ID", 20'000},          {"TORPEDO_BRONDE_ID", 1'500'000},
      {"TORPEDO_SILVER_ID", 4'000'000},    {"TORPEDO_GOLD_ID", 8'000'000},
      {"TORPEDO_POSEIDON_ID", 30'000'000}, {"TORPEDO_SUPRE", 60'000'000},
      {"Nine_Thunder_Jade", 60'000'000},   {"Tonifying_God_stone", 70'000'000},
      {"YunLong_Jade", 70'000'000},        {"GOLDEN_CUDGEL_ID", 100'000'000},
      {"Super_Weapons_C", 1'000'000},      {"Super_Weapons_B", 2'000'000},
      {"Super_Weapons_A", 5'000'000},      {"Super_Weapons_S", 10'000'000}};
  for (const auto& [name, gold] : kWeaponWins)
    if (itemId == idOf(name)) return gold;
  return 0;
}

// --- Drill ---

// The keys in seat.activeWeapons are names of messages: see RoomServer.h.
constexpr const char *kUnfiredDrillKey = "FISH_DRILL_INFO_ACKC",
                     *kFlyingDrillKey = "FISH_DRILL_SHOOT_INFO_ACKC";

// Ends the flight, by the timer that shootDrill sets. The gold from fish hit on the way was paid
// hit by hit, so just the last catch is paid here, while the message reports both: with 3,000
// collected in flight and 2,000 from the burst, drillGold is 5,000 and the balance grows by 2,000.
void burstDrill(RoomServer& room, Seat& seat) {
  const Value drill = seat.activeWeapons[kFlyingDrillKey];
  const CaughtFish caught = catchVisibleFish(room, seat, 5, true);
  room.broadcast("FISH_DRILL_BOMB_ACKC", {{"seat", seat.number},
                                          {"drillId", drill["drillId"]},
                                          {"fishIds", caught.ids},
                                          {"drillMulti", RoomServer::cannonLevel(seat)},
                                          {"drillGold", drill["drillGold"].toInt() + caught.gold},
                                          {"gold", room.gold(seat)}});
  // Erased last, because a flying drill is what lets hitWithDrill accept hits.
  seat.activeWeapons.erase(kFlyingDrillKey);
}

// Pays for one fish that the caller has already taken out of the room. The value goes both to the
// player's gold and to the drill's running total, which burstDrill reports at the end. Needs a
// flying drill: hitWithDrill checks for it, and the hits of simulated players are timed to fall
// within the flight.
void catchWithDrill(RoomServer& room, Seat& seat, const RoomServer::Fish& fish) {
  const int64_t value = room.fishValue(fish, seat);
  room.countCatch(seat, fish);
  Value& drill = seat.activeWeapons.at(kFlyingDrillKey);
  drill.set("drillGold", drill["drillGold"].toInt() + value);
  room.gold(seat) += value;
  room.broadcast("FISH_DRILL_CRASH_ACKC", {{"seat", seat.number},
                                           {"fishId", fish.id},
                                           {"drillMulti", RoomServer::cannonLevel(seat)},
                                           {"drillGold", drill["drillGold"]},
                                           {"gold", room.gold(seat)}});
}

// Handles a hit that the client reports. It counts with a chance of 0.4; otherwise the fish stays
// and nothing is sent. Extracting the fish both checks that it still exists and removes it, so a
// second report of the same fish finds nothing to pay.
void hitWithDrill(RoomServer& room, Seat& seat, const Value& request) {
  if (!seat.activeWeapons.has(kFlyingDrillKey) || !room.happens(0.4)) return;
  if (const auto fish = room.fishById.extract(int(request["fishId"].toInt())))
    catchWithDrill(room, seat, fish.mapped());
}

// Turns the unfired drill into a flying one and sets the timers for the rest of its life: the bomb
// phase begins after 7 seconds and the burst follows after 9.
void shootDrill(RoomServer& room, Seat& seat, const Value& shot) {
  const Value unfiredDrill = seat.activeWeapons[kUnfiredDrillKey];
  // Refusal codes: 2 if the player's drill is already flying, 1 if he has no drill at all, 3 if he
  // names another drill than the one he holds. 0 means that he may shoot.
  const int refusalCode = !unfiredDrill ? (seat.activeWeapons.has(kFlyingDrillKey) ? 2 : 1)
                          : unfiredDrill["drillId"] == shot["drillId"] ? 0
                                                                       : 3;
  if (refusalCode) return room.send(seat, "FISH_DRILL_SHOOT_FAIL_ACKC", {{"failId", refusalCode}});
  const Value drill{{"seat", seat.number}, {"drillId", shot["drillId"]}, {"angle", shot["angle"]}};
  room.broadcast("FISH_DRILL_SHOOT_ACKC", drill);
  seat.activeWeapons.erase(kUnfiredDrillKey);
  seat.activeWeapons.set(kFlyingDrillKey, drill);
  // These two fields go into the stored copy after the broadcast, so the shot message doesn't
  // contain them. The total starts at 0 for catchWithDrill to add to.
  seat.activeWeapons.at(kFlyingDrillKey).merge({{"shootTime", room.ageMillis()}, {"drillGold", 0}});
  // The drill is captured by value, since the local variable is gone when the timer fires.
  room.after(7, seat, [&room, &seat, drill] {
    room.broadcast("FISH_DRILL_BEGIN_BOMB_ACKC",
                   {{"seat", seat.number}, {"drillId", drill["drillId"]}});
    // In milliseconds: the 2 seconds between this timer and the burst at 9 seconds. The two must
    // change together.
    seat.activeWeapons.at(kFlyingDrillKey).set("bombTime", 2000);
  });
  room.after(9, seat, [&room, &seat] { burstDrill(room, seat); });
  // Up to six hits, at seconds 1 to 6, before the bomb phase begins at 7. They skip the chance in
  // hitWithDrill, so a hit takes a fish whenever one is in view.
  for (int second = 1; seat.isBot && second < 7; ++second)  // no client reports its hits
    room.after(second, seat, [&room, &seat] {
      for (const auto& fish : room.removeVisibleCommonFish(1)) catchWithDrill(room, seat, fish);
    });
}

// Runs when a drill crab is caught, and hands its catcher a drill that bears the id of the fish.
// shootDrill later compares the shot with this id.
void giveDrill(RoomServer& room, Seat& seat, const RoomServer::Fish& drillCrab) {
  constexpr int kAutoFireMillis = 10'000;
  Value drill{{"seat", seat.number},
              {"dead", true},
              {"drillId", drillCrab.id},
              {"residueTime", kAutoFireMillis}};
  room.broadcast(kUnfiredDrillKey, drill);
  // The message gives the time left, but the stored copy gives the moment on the room's clock when
  // it runs out. A crab caught at a room age of 50,000 ms is announced with 10,000 and stored with
  // 60,000.
  drill.merge({{"dead", false}, {"residueTime", room.ageMillis() + kAutoFireMillis}});
  seat.activeWeapons.set(kUnfiredDrillKey, drill);
  // A simulated player shoots after 4 of the 10 seconds, through the same function and checks as a
  // real one.
  if (seat.isBot)
    room.after(4, seat, [&room, &seat, id = drillCrab.id] {
      shootDrill(room, seat, {{"drillId", id}, {"angle", room.randomBetween(-150, -30)}});
    });
}

// --- Golden eggs: six shells, five prizes and a bomb ---

std::string eggKey(const Value& id) { return "FISH_EGG_CATCH_ACKC#" + id.toText(); }

// Opens an egg that the player holds. Eggs are stored under a key with their own id, so he can
// hold several at once, unlike drills, which share one key.
void openEgg(RoomServer& room, Seat& seat, const Value& request) {
  const Value eggId = request["eggId"];
  if (!seat.activeWeapons.has(eggKey(eggId)))
    return room.send(seat, "FISH_OPEN_EGG_FAIL_ACKC", {{"failId", 1}, {"eggId", eggId}});
  // Erased before the prizes are given, so that a second request for this egg is refused with
  // failId 1.
  seat.activeWeapons.erase(eggKey(eggId));
  const int64_t level = RoomServer::cannonLevel(seat);
  Value message{{"seat", seat.number}, {"eggId", eggId}};
  // The gold prizes grow with the cannon level: at level 100 they are 2,000, 5,000 and 8,000,
  // together 15,000. The diamonds and the ice stay the same at any level.
  addAndListItems(room.inventory(seat),
                  {{"GOLD", 20 * level},
                   {"DIAMOND", 5},
                   {"GOLD", 50 * level},
                   {"KELPORA_GROW_ICE", 2},
                   {"GOLD", 80 * level}},
                  message, "eggGrowId", "eggGrowCnt");
  // Read after the prizes have been added, so that the client gets the new balance.
  message.set("gold", room.gold(seat));
  room.broadcast("FISH_OPEN_EGG_ACKC", message);
}

// Runs when a golden egg fish is caught. The egg takes the id of the fish, which openEgg expects
// back as eggId.
void giveEgg(RoomServer& room, Seat& seat, const RoomServer::Fish& fish) {
  constexpr int kAutoOpenMillis = 10'000;
  const Value egg{{"seat", seat.number}, {"eggId", fish.id}, {"residueTime", kAutoOpenMillis}};
  // A separate copy, because "dead" and "gold" belong to the announcement and not to the egg that
  // is stored.
  Value message = egg;
  message.merge({{"dead", true}, {"gold", room.gold(seat)}});
  room.broadcast("FISH_EGG_CATCH_ACKC", message);
  seat.activeWeapons.set(eggKey(fish.id), egg);
  // As with the drill, the message gives the time left and the stored egg the room age at which it
  // ends.
  seat.activeWeapons.at(eggKey(fish.id)).set("residueTime", room.ageMillis() + kAutoOpenMillis);
  if (seat.isBot)
    room.after(6, seat, [&room, &seat, id = fish.id] { openEgg(room, seat, {{"eggId", id}}); });
}

// --- Torpedoes ---

std::string torpedoKey(const Value& id) { return "torpedo" + id.toText(); }

// Pays the fixed win of the torpedo and clears its target plus up to four other fish, so at most
// five are listed. The fish add nothing to the win, and it is paid in full even if the target is 0
// or has left the room meanwhile. The target alone counts for the lottery.
void burstTorpedo(RoomServer& room, Seat& seat, const Value& itemId, int targetFishId) {
  Value ids = Value::list();
  if (const auto fish = room.fishById.extract(targetFishId)) {
    room.countGoldFishForLottery(seat, fish.mapped());
    ids.push(targetFishId);
  }
  for (const auto& fish : room.removeVisibleCommonFish(4)) ids.push(fish.id);
  room.gold(seat) += weaponWin(itemId);
  room.broadcast("FISH_TORPEDO_BOMB_ACKC", {{"seat", seat.number},
                                            {"gold", room.gold(seat)},
                                            {"torpedoTypeId", itemId},
                                            {"fishIds", ids},
                                            {"torpedoGold", weaponWin(itemId)}});
}

// Takes a torpedo from the inventory and announces it. The win follows in burstTorpedo, which is
// reached by a timer or, for a real player with a target, through landTorpedo.
void useTorpedo(RoomServer& room, Seat& seat, const Value& request) {
  const Value itemId = request["torpedoTypeId"];
  const int targetFishId = int(request["goldFishId"].toInt());
  const bool isTargetValid = !targetFishId || room.fishById.contains(targetFishId);
  // The target is checked first, so a shot at a fish that is gone (failId 3) costs no torpedo.
  // Without a torpedo the failId is 2. A target of 0 means that the player didn't aim at a fish.
  if (!isTargetValid || !takeItem(room, seat, itemId.toInt()))
    return room.send(seat, "FISH_USE_TORPEDO_FAIL_ACKC", {{"failId", isTargetValid ? 2 : 3}});
  // Shared by all rooms and seats, so that no two torpedoes get the same id while the program
  // runs.
  static int lastTorpedoId = 0;
  room.broadcast("FISH_USE_TORPEDO_ACKC",
                 {{"seat", seat.number},
                  {"torpedoTypeId", itemId},
                  {"torpedoCnt", room.inventory(seat)[int(itemId.toInt())]},
                  {"goldFishId", targetFishId},
                  {"torpedoId", ++lastTorpedoId},
                  {"x", 64000},
                  {"y", 36000},
                  {"animTime", 2000}});
  // The item id is kept under the torpedo's id for landTorpedo. The other cases burst by timer: a
  // simulated player's aimed torpedo after 2 seconds, equal to animTime, and one without a target
  // after 1 second.
  if (targetFishId && !seat.isBot)  // until the client reports that it has landed
    seat.temporaryState.set(torpedoKey(lastTorpedoId), itemId);
  else
    room.after(targetFishId ? 2 : 1, seat,
               [=, &room, &seat] { burstTorpedo(room, seat, itemId, targetFishId); });
}

// Finishes a torpedo that useTorpedo has left pending. Its type comes from the stored state and
// not from the request, so the win fits the item that was taken. The fish does come from the
// request, and may differ from the original target.
void landTorpedo(RoomServer& room, Seat& seat, const Value& request) {
  const std::string key = torpedoKey(request["torpedoId"]);
  const Value itemId = seat.temporaryState[key];
  if (!itemId) return;
  // Erased before the burst, so that a repeated report finds no item id and is ignored.
  seat.temporaryState.erase(key);
  burstTorpedo(room, seat, itemId, int(request["fishId"].toInt()));
}

// --- Sky gun: a single shot, which swallows the fish in view ---

void shootSkyGun(RoomServer& room, Seat& seat, const Value& shot) {
  // A gun with the same id as the last one fired is refused. The refusal uses the same message as
  // a success, with failId 1, and goes to this player alone.
  if (seat.temporaryState["skyGun"] == shot["starrySkyId"])
    return room.send(seat, "FISH_STARRY_SKY_SHOOT_ACKC", {{"failId", 1}, {"seat", seat.number}});
  seat.temporaryState.set("skyGun", shot["starrySkyId"]);  // it is used up
  seat.activeWeapons.erase("FISH_STARRY_SKY_SYNC_ACKC");
  constexpr int kWinMultiple = 60;  // with the 240 of the giant kun, as many as it has points
  // A fixed win by cannon level, 6,000 at level 100. The up to eight fish removed below add
  // nothing to it.
  room.gold(seat) += kWinMultiple * RoomServer::cannonLevel(seat);
  Value ids = Value::list();
  for (const auto& fish : room.removeVisibleCommonFish(8)) ids.push(fish.id);
  room.broadcast("FISH_STARRY_SKY_SHOOT_ACKC", {{"failId", 0},
                                                {"seat", seat.number},
                                                {"gold", room.gold(seat)},
                                                {"bulletLevel", RoomServer::cannonLevel(seat)},
                                                {"starrySkyMulti", kWinMultiple},
                                                {"starrySkyId", shot["starrySkyId"]},
                                                {"x", shot["x"]},
                                                {"y", shot["y"]},
                                                {"fishId", ids}});
}

// --- Super weapon: a beam that bursts into rockets. Its win is reported when it ends ---

constexpr const char* kBeamKey = "FISH_SUPER_WEAPONS_SYNC_ACKC";

// Removes some fish, and lists the part of the weapon's win that is shown at each of them.
Value burnFish(RoomServer& room, const Seat& seat, size_t maxCount) {
  // The share shown at a fish is a twentieth of the win: 50,000 for a weapon that wins 1,000,000.
  // It is display only, as the whole win was paid at the start. The beam burns at most 8 fish and
  // the rockets 5, so the shares come to 650,000 at most and needn't add up to the win.
  constexpr int kPartsPerWin = 20;
  Value message{{"seat", seat.number}, {"fishIds", Value::list()}, {"fishGolds", Value::list()}};
  // The beam must still be stored under kBeamKey here, since the weapon's type is read from it.
  // Both lists are filled in step, so that the amounts match the fish by position.
  for (const auto& fish : room.removeVisibleCommonFish(maxCount)) {
    message.at("fishIds").push(fish.id);
    message.at("fishGolds")
        .push(weaponWin(seat.activeWeapons[kBeamKey]["superWeaponsType"]) / kPartsPerWin);
  }
  return message;
}

void endBeam(RoomServer& room, Seat& seat) {
  // A reference into activeWeapons, which is why the beam is erased as the last step.
  const Value& beam = seat.activeWeapons[kBeamKey];
  Value message = burnFish(room, seat, 5);
  // sumAddGold tells the client what the weapon has won. Nothing is added to the balance here,
  // because useSuperWeapon has done that.
  message.merge({{"weaponId", beam["weaponId"]},
                 {"gold", room.gold(seat)},
                 {"sumAddGold", weaponWin(beam["superWeaponsType"])}});
  room.broadcast("FISH_SUPER_WEAPONS_BOMB_ACKC", message);
  seat.activeWeapons.erase(kBeamKey);
}

// Follows the last hit of the beam: picks five target points, stores them with the beam and sets
// the timer for the end.
void launchRockets(RoomServer& room, Seat& seat) {
  Value& beam = seat.activeWeapons.at(kBeamKey);
  // The two lists are filled in step, so entry i of each gives one point.
  for (int i = 0; i < 5; ++i) {
    beam.at("randomPointX").push(int(room.randomBetween(200, 1080)));
    beam.at("randomPointY").push(int(room.randomBetween(200, 520)));
  }
  constexpr int kFlightMillis = 1200;
  beam.merge({{"startFly", true}, {"remainingFlyTime", kFlightMillis}});
  room.broadcast("FISH_SUPER_WEAPONS_START_FLY_ACKC", {{"seat", seat.number},
                                                       {"weaponId", beam["weaponId"]},
                                                       {"flyTime", kFlightMillis},
                                                       {"randomPointX", beam["randomPointX"]},
                                                       {"randomPointY", beam["randomPointY"]}});
  // The divisor is a floating-point number so that the result is 1.2 seconds. Whole-number
  // division would give 1.
  room.after(kFlightMillis / 1000., seat, [&room, &seat] { endBeam(room, seat); });
}

// Burns one fish now and sets a timer for the next, so that the room keeps running between hits.
// With the 8 hits from useSuperWeapon they fall at 0, 0.7 and so on up to 4.9 seconds. The call
// with 0 launches the rockets at 5.6, and the beam ends at 6.8.
void burnRepeatedly(RoomServer& room, Seat& seat, int remainingHits) {
  if (!remainingHits) return launchRockets(room, seat);
  room.broadcast("FISH_SUPER_WEAPONS_CRASH_ACKC", burnFish(room, seat, 1));
  room.after(0.7, seat, [=, &room, &seat] { burnRepeatedly(room, seat, remainingHits - 1); });
}

void useSuperWeapon(RoomServer& room, Seat& seat, const Value& request) {
  const Value itemId = request["superWeaponsType"];
  // The running beam is checked first, so that a refusal with 6 doesn't use up an item. 2 means
  // that the player has none.
  const int refusalCode = seat.activeWeapons.has(kBeamKey)       ? 6
                          : takeItem(room, seat, itemId.toInt()) ? 0
                                                                 : 2;
  if (refusalCode)
    return room.send(seat, "FISH_SUPER_WEAPONS_USE_FAIL_ACKC", {{"failId", refusalCode}});
  static int lastWeaponId = 0;
  const Value beam{{"seat", seat.number},
                   {"weaponId", ++lastWeaponId},
                   {"superWeaponsType", itemId},
                   {"angle", request["angle"]}};
  room.gold(seat) += weaponWin(itemId);  // paid now, because the player may leave before the end
  // A copy, so that the remaining count goes into the message but not into the stored beam.
  Value message = beam;
  message.set("superWeaponCnt", room.inventory(seat)[int(itemId.toInt())]);
  room.broadcast("FISH_SUPER_WEAPONS_USE_ACKC", message);
  // The beam must be stored before the first hit, because burnFish reads the weapon's type from it
  // at once.
  seat.activeWeapons.set(kBeamKey, beam);
  seat.activeWeapons.at(kBeamKey).merge({{"startFly", false}, {"shootTime", room.ageMillis()}});
  burnRepeatedly(room, seat, 8);
}

// Stores the new angle, so that the beam kept by the seat stays current, and passes it on to the
// room. Requests that arrive after the end of the beam are ignored.
void turnBeam(RoomServer& room, Seat& seat, const Value& request) {
  if (!seat.activeWeapons.has(kBeamKey)) return;
  seat.activeWeapons.at(kBeamKey).set("angle", request["angle"]);
  Value message{{"seat", seat.number}};
  message.merge(request);
  room.broadcast("FISH_SUPER_WEAPONS_MOVE_SYNC_ANGLE_ACKC", message);
}

// --- The ghost ship: it fires once while it passes, and also gives points for the treasuries ---

void callShip(RoomServer& room, Seat& seat, const Value&) {
  int64_t& dragonBalls = room.inventory(seat)[idOf("DRAGON_BALL_GREEN_ID")];
  // Ship type 1 costs 30 dragon balls, any other type 10.
  const int64_t shipType = room.inventory(seat)[idOf("GHOST_SHIP_TYPE")],
                price = shipType == 1 ? 30 : 10;
  if (dragonBalls < price)
    return room.send(seat, "FISH_CALL_GHOST_SHIP_FAIL_ACKC", {{"failId", 2}});
  dragonBalls -= price;
  room.broadcast("FISH_CALL_GHOST_SHIP_ACKC", {{"seat", seat.number},
                                               {"dragonBallGreen", dragonBalls},
                                               {"animTime", 8000},
                                               {"shipmasterId", shipType}});
  // Fires 4 seconds into the 8 seconds of the animation. The price is captured because the points
  // depend on it: 10 for each dragon ball paid, so 300 or 100.
  room.after(4, seat, [&room, &seat, price] {
    // Must come before the message is built, so that "gold" includes what the ship has won.
    const CaughtFish caught = catchVisibleFish(room, seat, 8, false);
    Value message{{"seat", seat.number},
                  {"gold", room.gold(seat)},
                  {"shipBombGold", caught.gold},
                  {"fishIds", caught.ids}};
    addAndListItems(room.inventory(seat), {{"Pirate_Integral", 10 * price}}, message, "addGrowId",
                    "addGrowValue");
    room.broadcast("FISH_GHOST_SHIP_BOMB_ACKC", message);
  });
}

// Initialising this constant does the registration, so no function has to call it. The catch of
// such a fish then gives its catcher the weapon.
const bool areCatchesRegistered =
    RoomServer::registerCatchHandlers({{"EFT_DrillCrab", giveDrill}, {"EFT_GoldenEggs", giveEgg}});

// The names must be written as GameServer::handleRequest derives them: in lower case, without the
// last part of the message name.
const bool areHandlersRegistered =
    RoomServer::registerHandlers({{"fish_drill_shoot", shootDrill},
                                  {"fish_drill_crash", hitWithDrill},
                                  {"fish_open_egg", openEgg},
                                  {"fish_use_torpedo", useTorpedo},
                                  {"fish_torpedo_bomb", landTorpedo},
                                  {"fish_starry_sky_shoot", shootSkyGun},
                                  {"fish_super_weapons_use", useSuperWeapon},
                                  {"fish_super_weapons_move_sync_angle", turnBeam},
                                  {"fish_call_ghost_ship", callShip}});

}  // namespace
