// Props and energy skills. A prop costs one item of its kind, or diamonds if the player has none.
#include <algorithm>

#include "engine/core/Clock.h"
#include "peer/PeerTables.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

enum Refusal { Lack = 2, Rests = 3, NoFish = 9 };

struct Prop {
  const char* item;
  int price;                // diamonds
  double lasts = 0, rests;  // s
};
constexpr Prop kProps[] = {{"KELPORA_GROW_LOCK", 2, 15, 15},
                           {"KELPORA_GROW_ICE", 2, 5, 8},
                           {"KELPORA_GROW_CALL", 5, 0, 5},
                           {"KELPORA_GROW_FURY", 5, 12, 12}};

Value zoneOf(const RoomServer& room) { return roomRow("zones", "id", room.zone); }

Value goldFish() {
  for (const Value& kind : roomTable("fish"))
    if (kind["type"] == "EFT_Gold") return kind["id"];
  return {};
}

// Some cannon skins make the common props cheaper, and the ice last longer.
Prop propOf(const RoomServer& room, const Seat& seat, int id) {
  const auto common = std::ranges::find(kProps, id, [](const Prop& one) { return idOf(one.item); });
  if (common == std::end(kProps)) return {"", int(zoneOf(room)["summonPrice"].toInt()), 0, 10};
  Prop prop = *common;
  prop.price = int(roundedUp(prop.price * room.skin(seat).skillcut));
  if (id == idOf("KELPORA_GROW_ICE"))
    prop.lasts += lobbyRow("CannonConfig", "id", seat.record["cannonType"])["iceSkillTime"].toInt();
  return prop;
}

// Whether the player can use the lock or the fury for free. He can win a time for this.
bool isFree(RoomServer& room, const Seat& seat, int id) {
  const char* until = id == idOf("KELPORA_GROW_LOCK")   ? "freeLockUntil"
                      : id == idOf("KELPORA_GROW_FURY") ? "freeFuryUntil"
                                                        : "";
  return room.inventory(seat)[idOf(zoneOf(room)[until].toText())] > wallMillis() / 1000;
}

void refuse(RoomServer& room, const Seat& seat, int prop, Refusal why) {
  room.send(seat, "KVOR_USER_PROP_FAIL_ACKC", {{"failType", int(why)}, {"propType", prop}});
}

void useProp(RoomServer& room, Seat& seat, const Value& request) {
  const int id = int(request["propType"].toInt());
  const Prop prop = propOf(room, seat, id);
  if (room.age() < seat.propReadyAt[id]) return refuse(room, seat, id, Rests);
  const int pays = room.inventory(seat)[id] > 0 ? id : idOf("DIAMOND");
  int64_t& owned = room.inventory(seat)[pays];
  const int price = pays == id ? 1 : isFree(room, seat, id) ? 0 : prop.price;
  if (owned < price) return refuse(room, seat, id, Lack);
  owned -= price;
  seat.propReadyAt[id] = room.age() + int64_t(prop.rests * 1000);
  room.countTask(seat, RoomServer::kGoldFishOrProp, {id});

  Value used{{"seat", seat.number},
             {"propType", id},
             {"cdTime", int(prop.rests * 1000)},
             {"goodsType", pays},
             {"goodsCnt", owned}};
  if (prop.lasts) {
    const int lasts = int(prop.lasts * 1000);
    used.merge({{"startTime", room.time()}, {"lifeTime", lasts}});
    // Frozen fish stay longer by the duration of the ice.
    if (id == idOf("KELPORA_GROW_ICE"))
      for (auto& [number, fish] : room.fish) fish.startTime += lasts;
    return room.broadcast("KVOR_USER_PROP_ACKC", used);
  }
  const bool isGold = id == idOf("KELPORA_GROW_CALL");
  const RoomServer::Fish come = room.summon(isGold ? goldFish() : room.summonedBoss(), 1.5);
  used.merge({{"x", come.x}, {"y", come.y}, {"activedTime", come.startTime}});
  room.broadcast("KVOR_USER_PROP_SUMMON_ACKC", used);
}

void useSkill(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kHook = 100, kRests = 5000, kPull = 1400, kStunned = 4000;
  const int skill = int(request["energySkillType"].toInt());
  const int64_t fish = request["attackFishId"][0].toInt();
  if (!room.fish.contains(int(fish)))
    return room.send(seat, "KVOR_USE_ENERGY_SKILL_FAIL_ACKC",
                     {{"energySkillType", skill}, {"failType", int(NoFish)}});
  Value used{{"seat", seat.number},
             {"energySkillType", skill},
             {"costEnergy", skill == kHook ? 100 : 150},
             {"cdTime", kRests},
             {"startTime", room.time()}};
  if (skill == kHook) {
    const Value caught{{"grapFishId", fish},
                       {"destinationX", seat.number % 3 ? 80'000 : 48'000},
                       {"destinationY", seat.number < 2 ? 25'000 : 47'000},
                       {"runTime", kPull}};
    used.set("energySkillHook", {{"grapFishInfo", Value::list({caught})}, {"dizzniss", kStunned}});
  } else {
    const int64_t cost = 100 * RoomServer::level(seat);
    room.gold(seat) -= cost;
    used.merge({{"costFishCoin", cost},
                {"energyChainLighting",
                 {{"bulletId", Value::list({room.createBullet(seat, 0)})},
                  {"speed", Value::list({90'000})},
                  {"lockFishId", Value::list({fish})}}}});
  }
  room.broadcast("KVOR_USE_ENERGY_SKILL_SUCCESS_ACKC", used);
}

// The lightning hits several fish, and catches some of them.
void strike(RoomServer& room, Seat& seat, const Value& request) {
  constexpr size_t kMost = 6;
  Value struck = request["fishId"];
  for (const auto& [id, fish] : room.fish)
    if (struck.size() < kMost && fish.startTime + 3000 < room.time() && struck[0] != id)
      struck.push(id);
  room.broadcast("KVOR_CHAIN_LIGHTING_BULLET_BOMB_ACKC",
                 {{"seat", seat.number}, {"fishId", struck}});
  room.after(1, seat, [&room, &seat, struck] {
    for (const Value& id : struck)
      if (room.happens(0.5)) room.catchFish(seat, int(id.toInt()));
  });
}

const bool props = RoomServer::registerHandlers({{"kvor_user_prop", useProp},
                                                 {"kvor_use_energy_skill", useSkill},
                                                 {"kvor_chain_lighting_bullet_bomb", strike}});

}  // namespace
