// Drills, golden eggs, torpedoes, sky guns, super weapons and the ghost ship. Simulated players use
// theirs after a while.
#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

struct CaughtFish {
  Value ids = Value::list();
  int64_t gold = 0;
};

CaughtFish catchVisibleFish(RoomServer& room, Seat& seat, size_t maxCount) {
  CaughtFish caught;
  for (const auto& fish : room.removeVisibleFish(maxCount)) {
    caught.ids.push(fish.id);
    caught.gold += room.fishValue(fish, seat);
  }
  room.gold(seat) += caught.gold;
  return caught;
}

// Takes one item from the player. Returns false if he has none.
bool spend(RoomServer& room, const Seat& seat, int64_t item) {
  int64_t& count = room.inventory(seat)[int(item)];
  if (count <= 0) return false;
  --count;
  return true;
}

// The coins that such a weapon wins in total, whichever fish it hits.
int64_t valueOf(const Value& item) {
  constexpr std::pair<const char*, int64_t> kValues[] = {
      {"TORPEDO_NEW_ID", 20'000},          {"TORPEDO_BRONDE_ID", 1'500'000},
      {"TORPEDO_SILVER_ID", 4'000'000},    {"TORPEDO_GOLD_ID", 8'000'000},
      {"TORPEDO_POSEIDON_ID", 30'000'000}, {"TORPEDO_SUPRE", 60'000'000},
      {"Nine_Thunder_Jade", 60'000'000},   {"Tonifying_God_stone", 70'000'000},
      {"YunLong_Jade", 70'000'000},        {"GOLDEN_CUDGEL_ID", 100'000'000},
      {"Super_Weapons_C", 1'000'000},      {"Super_Weapons_B", 2'000'000},
      {"Super_Weapons_A", 5'000'000},      {"Super_Weapons_S", 10'000'000}};
  for (const auto& [name, gold] : kValues)
    if (item == idOf(name)) return gold;
  return 0;
}

// --- Drill ---

constexpr const char *kHeldDrill = "FISH_DRILL_INFO_ACKC",
                     *kFlyingDrill = "FISH_DRILL_SHOOT_INFO_ACKC";

void burstDrill(RoomServer& room, Seat& seat) {
  const Value drill = seat.weapons[kFlyingDrill];
  const CaughtFish caught = catchVisibleFish(room, seat, 5);
  room.broadcast("FISH_DRILL_BOMB_ACKC", {{"seat", seat.number},
                                          {"drillId", drill["drillId"]},
                                          {"fishIds", caught.ids},
                                          {"drillMulti", RoomServer::level(seat)},
                                          {"drillGold", drill["drillGold"].toInt() + caught.gold},
                                          {"gold", room.gold(seat)}});
  seat.weapons.erase(kFlyingDrill);
}

void catchWithDrill(RoomServer& room, Seat& seat, const RoomServer::Fish& fish) {
  const int64_t value = room.fishValue(fish, seat);
  room.countGoldFish(seat, fish);
  Value& drill = seat.weapons.at(kFlyingDrill);
  drill.set("drillGold", drill["drillGold"].toInt() + value);
  room.gold(seat) += value;
  room.broadcast("FISH_DRILL_CRASH_ACKC", {{"seat", seat.number},
                                           {"fishId", fish.id},
                                           {"drillMulti", RoomServer::level(seat)},
                                           {"drillGold", drill["drillGold"]},
                                           {"gold", room.gold(seat)}});
}

void hitWithDrill(RoomServer& room, Seat& seat, const Value& request) {
  if (!seat.weapons.has(kFlyingDrill) || !room.happens(0.4)) return;
  if (const auto fish = room.fish.extract(int(request["fishId"].toInt())))
    catchWithDrill(room, seat, fish.mapped());
}

void shootDrill(RoomServer& room, Seat& seat, const Value& shot) {
  const Value held = seat.weapons[kHeldDrill];
  const int refusal = !held ? (seat.weapons.has(kFlyingDrill) ? 2 : 1)
                      : held["drillId"] == shot["drillId"] ? 0
                                                           : 3;
  if (refusal) return room.send(seat, "FISH_DRILL_SHOOT_FAIL_ACKC", {{"failId", refusal}});
  const Value drill{{"seat", seat.number}, {"drillId", shot["drillId"]}, {"angle", shot["angle"]}};
  room.broadcast("FISH_DRILL_SHOOT_ACKC", drill);
  seat.weapons.erase(kHeldDrill);
  seat.weapons.set(kFlyingDrill, drill);
  seat.weapons.at(kFlyingDrill).merge({{"shootTime", room.age()}, {"drillGold", 0}});
  room.after(7, seat, [&room, &seat, drill] {
    room.broadcast("FISH_DRILL_BEGIN_BOMB_ACKC",
                   {{"seat", seat.number}, {"drillId", drill["drillId"]}});
    seat.weapons.at(kFlyingDrill).set("bombTime", 2000);
  });
  room.after(9, seat, [&room, &seat] { burstDrill(room, seat); });
  for (int i = 1; seat.isBot && i < 7; ++i)  // no client reports its hits
    room.after(i, seat, [&room, &seat] {
      for (const auto& fish : room.removeVisibleFish(1)) catchWithDrill(room, seat, fish);
    });
}

void giveDrill(RoomServer& room, Seat& seat, const RoomServer::Fish& crab) {
  constexpr int kHoldMillis = 10'000;
  Value drill{
      {"seat", seat.number}, {"dead", true}, {"drillId", crab.id}, {"residueTime", kHoldMillis}};
  room.broadcast(kHeldDrill, drill);
  drill.merge({{"dead", false}, {"residueTime", room.age() + kHoldMillis}});
  seat.weapons.set(kHeldDrill, drill);
  if (seat.isBot)
    room.after(4, seat, [&room, &seat, id = crab.id] {
      shootDrill(room, seat, {{"drillId", id}, {"angle", room.randomBetween(-150, -30)}});
    });
}

// --- Golden eggs: six shells, five prizes and a bomb ---

std::string eggKey(const Value& id) { return "FISH_EGG_CATCH_ACKC#" + id.toText(); }

void openEgg(RoomServer& room, Seat& seat, const Value& request) {
  const Value egg = request["eggId"];
  if (!seat.weapons.has(eggKey(egg)))
    return room.send(seat, "FISH_OPEN_EGG_FAIL_ACKC", {{"failId", 1}, {"eggId", egg}});
  seat.weapons.erase(eggKey(egg));
  const int64_t level = RoomServer::level(seat);
  Value message{{"seat", seat.number}, {"eggId", egg}};
  addItems(room.inventory(seat),
           {{"GOLD", 20 * level},
            {"DIAMOND", 5},
            {"GOLD", 50 * level},
            {"KELPORA_GROW_ICE", 2},
            {"GOLD", 80 * level}},
           message, "eggGrowId", "eggGrowCnt");
  message.set("gold", room.gold(seat));
  room.broadcast("FISH_OPEN_EGG_ACKC", message);
}

void giveEgg(RoomServer& room, Seat& seat, const RoomServer::Fish& fish) {
  constexpr int kOpenMillis = 10'000;
  const Value egg{{"seat", seat.number}, {"eggId", fish.id}, {"residueTime", kOpenMillis}};
  Value caught = egg;
  caught.merge({{"dead", true}, {"gold", room.gold(seat)}});
  room.broadcast("FISH_EGG_CATCH_ACKC", caught);
  seat.weapons.set(eggKey(fish.id), egg);
  seat.weapons.at(eggKey(fish.id)).set("residueTime", room.age() + kOpenMillis);
  if (seat.isBot)
    room.after(6, seat, [&room, &seat, id = fish.id] { openEgg(room, seat, {{"eggId", id}}); });
}

// --- Torpedoes ---

std::string torpedoKey(const Value& id) { return "torpedo" + id.toText(); }

void burstTorpedo(RoomServer& room, Seat& seat, const Value& item, int target) {
  Value ids = Value::list();
  if (const auto fish = room.fish.extract(target)) {
    room.countGoldFish(seat, fish.mapped());
    ids.push(target);
  }
  for (const auto& fish : room.removeVisibleFish(4)) ids.push(fish.id);
  room.gold(seat) += valueOf(item);
  room.broadcast("FISH_TORPEDO_BOMB_ACKC", {{"seat", seat.number},
                                            {"gold", room.gold(seat)},
                                            {"torpedoTypeId", item},
                                            {"fishIds", ids},
                                            {"torpedoGold", valueOf(item)}});
}

void useTorpedo(RoomServer& room, Seat& seat, const Value& request) {
  const Value item = request["torpedoTypeId"];
  const int target = int(request["goldFishId"].toInt());
  const bool isTargetThere = !target || room.fish.contains(target);
  if (!isTargetThere || !spend(room, seat, item.toInt()))
    return room.send(seat, "FISH_USE_TORPEDO_FAIL_ACKC", {{"failId", isTargetThere ? 2 : 3}});
  static int lastId = 0;
  room.broadcast("FISH_USE_TORPEDO_ACKC", {{"seat", seat.number},
                                           {"torpedoTypeId", item},
                                           {"torpedoCnt", room.inventory(seat)[int(item.toInt())]},
                                           {"goldFishId", target},
                                           {"torpedoId", ++lastId},
                                           {"x", 64000},
                                           {"y", 36000},
                                           {"animTime", 2000}});
  if (target && !seat.isBot)  // until the client reports that it has landed
    seat.pending.set(torpedoKey(lastId), item);
  else
    room.after(target ? 2 : 1, seat, [=, &room, &seat] { burstTorpedo(room, seat, item, target); });
}

void landTorpedo(RoomServer& room, Seat& seat, const Value& request) {
  const std::string torpedo = torpedoKey(request["torpedoId"]);
  const Value item = seat.pending[torpedo];
  if (!item) return;
  seat.pending.erase(torpedo);
  burstTorpedo(room, seat, item, int(request["fishId"].toInt()));
}

// --- Sky gun: a single shot, which swallows the fish in view ---

void shootSkyGun(RoomServer& room, Seat& seat, const Value& shot) {
  if (seat.pending["skyGun"] == shot["starrySkyId"])
    return room.send(seat, "FISH_STARRY_SKY_SHOOT_ACKC", {{"failId", 1}, {"seat", seat.number}});
  seat.pending.set("skyGun", shot["starrySkyId"]);  // it is used up
  seat.weapons.erase("FISH_STARRY_SKY_SYNC_ACKC");
  constexpr int kMultiple = 60;  // with the 240 of the giant kun, as many as it has points
  room.gold(seat) += kMultiple * RoomServer::level(seat);
  Value ids = Value::list();
  for (const auto& fish : room.removeVisibleFish(8)) ids.push(fish.id);
  room.broadcast("FISH_STARRY_SKY_SHOOT_ACKC", {{"failId", 0},
                                                {"seat", seat.number},
                                                {"gold", room.gold(seat)},
                                                {"bulletLevel", RoomServer::level(seat)},
                                                {"starrySkyMulti", kMultiple},
                                                {"starrySkyId", shot["starrySkyId"]},
                                                {"x", shot["x"]},
                                                {"y", shot["y"]},
                                                {"fishId", ids}});
}

// --- Super weapon: its win is reported when it ends ---

constexpr const char* kBeamMessage = "FISH_SUPER_WEAPONS_SYNC_ACKC";

// Removes some fish, and lists the part of the weapon's win that is shown at each of them.
Value burnFish(RoomServer& room, const Seat& seat, size_t maxCount) {
  constexpr int kPartsPerWin = 20;
  Value message{{"seat", seat.number}, {"fishIds", Value::list()}, {"fishGolds", Value::list()}};
  for (const auto& fish : room.removeVisibleFish(maxCount)) {
    message.at("fishIds").push(fish.id);
    message.at("fishGolds")
        .push(valueOf(seat.weapons[kBeamMessage]["superWeaponsType"]) / kPartsPerWin);
  }
  return message;
}

void endBeam(RoomServer& room, Seat& seat) {
  const Value& beam = seat.weapons[kBeamMessage];
  Value message = burnFish(room, seat, 5);
  message.merge({{"weaponId", beam["weaponId"]},
                 {"gold", room.gold(seat)},
                 {"sumAddGold", valueOf(beam["superWeaponsType"])}});
  room.broadcast("FISH_SUPER_WEAPONS_BOMB_ACKC", message);
  seat.weapons.erase(kBeamMessage);
}

void flyRockets(RoomServer& room, Seat& seat) {
  Value& beam = seat.weapons.at(kBeamMessage);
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
  room.after(kFlightMillis / 1000., seat, [&room, &seat] { endBeam(room, seat); });
}

void burn(RoomServer& room, Seat& seat, int remainingHits) {
  if (!remainingHits) return flyRockets(room, seat);
  room.broadcast("FISH_SUPER_WEAPONS_CRASH_ACKC", burnFish(room, seat, 1));
  room.after(0.7, seat, [=, &room, &seat] { burn(room, seat, remainingHits - 1); });
}

void useSuperWeapon(RoomServer& room, Seat& seat, const Value& request) {
  const Value item = request["superWeaponsType"];
  const int refusal = seat.weapons.has(kBeamMessage) ? 6 : spend(room, seat, item.toInt()) ? 0 : 2;
  if (refusal) return room.send(seat, "FISH_SUPER_WEAPONS_USE_FAIL_ACKC", {{"failId", refusal}});
  static int lastWeaponId = 0;
  const Value beam{{"seat", seat.number},
                   {"weaponId", ++lastWeaponId},
                   {"superWeaponsType", item},
                   {"angle", request["angle"]}};
  room.gold(seat) += valueOf(item);  // paid now, because the player may leave before the end
  Value message = beam;
  message.set("superWeaponCnt", room.inventory(seat)[int(item.toInt())]);
  room.broadcast("FISH_SUPER_WEAPONS_USE_ACKC", message);
  seat.weapons.set(kBeamMessage, beam);
  seat.weapons.at(kBeamMessage).merge({{"startFly", false}, {"shootTime", room.age()}});
  burn(room, seat, 8);
}

void turnBeam(RoomServer& room, Seat& seat, const Value& request) {
  if (!seat.weapons.has(kBeamMessage)) return;
  seat.weapons.at(kBeamMessage).set("angle", request["angle"]);
  Value message{{"seat", seat.number}};
  message.merge(request);
  room.broadcast("FISH_SUPER_WEAPONS_MOVE_SYNC_ANGLE_ACKC", message);
}

// --- The ghost ship: it fires once while it passes ---

void callShip(RoomServer& room, Seat& seat, const Value&) {
  int64_t& balls = room.inventory(seat)[idOf("DRAGON_BALL_GREEN_ID")];
  const int64_t type = room.inventory(seat)[idOf("GHOST_SHIP_TYPE")], price = type == 1 ? 30 : 10;
  if (balls < price) return room.send(seat, "FISH_CALL_GHOST_SHIP_FAIL_ACKC", {{"failId", 2}});
  balls -= price;
  room.broadcast("FISH_CALL_GHOST_SHIP_ACKC", {{"seat", seat.number},
                                               {"dragonBallGreen", balls},
                                               {"animTime", 8000},
                                               {"shipmasterId", type}});
  room.after(4, seat, [&room, &seat] {
    const CaughtFish caught = catchVisibleFish(room, seat, 8);
    room.broadcast("FISH_GHOST_SHIP_BOMB_ACKC", {{"seat", seat.number},
                                                 {"gold", room.gold(seat)},
                                                 {"shipBombGold", caught.gold},
                                                 {"fishIds", caught.ids}});
  });
}

const bool catches =
    RoomServer::registerCatches({{"EFT_DrillCrab", giveDrill}, {"EFT_GoldenEggs", giveEgg}});

const bool uses = RoomServer::registerHandlers({{"fish_drill_shoot", shootDrill},
                                                {"fish_drill_crash", hitWithDrill},
                                                {"fish_open_egg", openEgg},
                                                {"fish_use_torpedo", useTorpedo},
                                                {"fish_torpedo_bomb", landTorpedo},
                                                {"fish_starry_sky_shoot", shootSkyGun},
                                                {"fish_super_weapons_use", useSuperWeapon},
                                                {"fish_super_weapons_move_sync_angle", turnBeam},
                                                {"fish_call_ghost_ship", callShip}});

}  // namespace
