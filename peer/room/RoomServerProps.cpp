// Props and energy skills. A prop costs one item of its kind, or diamonds if the player has none.
#include <algorithm>

#include "engine/core/Clock.h"
#include "peer/PeerTables.h"
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

enum Refusal { NotEnough = 2, CoolingDown = 3, NoFish = 9 };

struct Prop {
  const char* item;
  int price;  // diamonds
  double activeSeconds = 0, cooldownSeconds;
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
  const auto found =
      std::ranges::find(kProps, id, [](const Prop& prop) { return idOf(prop.item); });
  if (found == std::end(kProps)) return {"", int(zoneOf(room)["summonPrice"].toInt()), 0, 10};
  Prop prop = *found;
  prop.price = int(roundedUp(prop.price * room.skin(seat).skillcut));
  if (id == idOf("KELPORA_GROW_ICE"))
    prop.activeSeconds +=
        lobbyRow("CannonConfig", "id", seat.record["cannonType"])["iceSkillTime"].toInt();
  return prop;
}

// Whether the player can use the lock or the fury for free. He can win a time for this.
bool isFree(RoomServer& room, const Seat& seat, int id) {
  const char* untilField = id == idOf("KELPORA_GROW_LOCK")   ? "freeLockUntil"
                           : id == idOf("KELPORA_GROW_FURY") ? "freeFuryUntil"
                                                             : "";
  return room.inventory(seat)[idOf(zoneOf(room)[untilField].toText())] > wallMillis() / 1000;
}

void refuse(RoomServer& room, const Seat& seat, int prop, Refusal refusal) {
  room.send(seat, "KVOR_USER_PROP_FAIL_ACKC", {{"failType", int(refusal)}, {"propType", prop}});
}

void useProp(RoomServer& room, Seat& seat, const Value& request) {
  const int id = int(request["propType"].toInt());
  const Prop prop = propOf(room, seat, id);
  if (room.age() < seat.propReadyAt[id]) return refuse(room, seat, id, CoolingDown);
  const int currency = room.inventory(seat)[id] > 0 ? id : idOf("DIAMOND");
  int64_t& owned = room.inventory(seat)[currency];
  const int price = currency == id ? 1 : isFree(room, seat, id) ? 0 : prop.price;
  if (owned < price) return refuse(room, seat, id, NotEnough);
  owned -= price;
  seat.propReadyAt[id] = room.age() + int64_t(prop.cooldownSeconds * 1000);
  room.countTask(seat, RoomServer::kGoldFishOrProp, {id});

  Value message{{"seat", seat.number},
                {"propType", id},
                {"cdTime", int(prop.cooldownSeconds * 1000)},
                {"goodsType", currency},
                {"goodsCnt", owned}};
  if (prop.activeSeconds) {
    const int millis = int(prop.activeSeconds * 1000);
    message.merge({{"startTime", room.time()}, {"lifeTime", millis}});
    // Frozen fish stay longer by the duration of the ice.
    if (id == idOf("KELPORA_GROW_ICE"))
      for (auto& [number, fish] : room.fish) fish.startTime += millis;
    return room.broadcast("KVOR_USER_PROP_ACKC", message);
  }
  const bool isGold = id == idOf("KELPORA_GROW_CALL");
  const RoomServer::Fish summoned = room.summon(isGold ? goldFish() : room.summonedBoss(), 1.5);
  message.merge({{"x", summoned.x}, {"y", summoned.y}, {"activedTime", summoned.startTime}});
  room.broadcast("KVOR_USER_PROP_SUMMON_ACKC", message);
}

void useSkill(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kHook = 100, kCooldownMillis = 5000, kPullMillis = 1400, kStunMillis = 4000;
  const int skill = int(request["energySkillType"].toInt());
  const int64_t fish = request["attackFishId"][0].toInt();
  if (!room.fish.contains(int(fish)))
    return room.send(seat, "KVOR_USE_ENERGY_SKILL_FAIL_ACKC",
                     {{"energySkillType", skill}, {"failType", int(NoFish)}});
  Value message{{"seat", seat.number},
                {"energySkillType", skill},
                {"costEnergy", skill == kHook ? 100 : 150},
                {"cdTime", kCooldownMillis},
                {"startTime", room.time()}};
  if (skill == kHook) {
    const Value caught{{"grapFishId", fish},
                       {"destinationX", seat.number % 3 ? 80'000 : 48'000},
                       {"destinationY", seat.number < 2 ? 25'000 : 47'000},
                       {"runTime", kPullMillis}};
    message.set("energySkillHook",
                {{"grapFishInfo", Value::list({caught})}, {"dizzniss", kStunMillis}});
  } else {
    const int64_t cost = 100 * RoomServer::level(seat);
    room.gold(seat) -= cost;
    message.merge({{"costFishCoin", cost},
                   {"energyChainLighting",
                    {{"bulletId", Value::list({room.createBullet(seat, 0)})},
                     {"speed", Value::list({90'000})},
                     {"lockFishId", Value::list({fish})}}}});
  }
  room.broadcast("KVOR_USE_ENERGY_SKILL_SUCCESS_ACKC", message);
}

// The lightning hits several fish, and catches some of them.
void strike(RoomServer& room, Seat& seat, const Value& request) {
  constexpr size_t kMaxFish = 6;
  Value struckFish = request["fishId"];
  for (const auto& [id, fish] : room.fish)
    if (struckFish.size() < kMaxFish && fish.startTime + 3000 < room.time() && struckFish[0] != id)
      struckFish.push(id);
  room.broadcast("KVOR_CHAIN_LIGHTING_BULLET_BOMB_ACKC",
                 {{"seat", seat.number}, {"fishId", struckFish}});
  room.after(1, seat, [&room, &seat, struckFish] {
    for (const Value& id : struckFish)
      if (room.happens(0.5)) room.catchFish(seat, int(id.toInt()));
  });
}

const bool props = RoomServer::registerHandlers({{"kvor_user_prop", useProp},
                                                 {"kvor_use_energy_skill", useSkill},
                                                 {"kvor_chain_lighting_bullet_bomb", strike}});

}  // namespace
