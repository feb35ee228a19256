// Props and energy skills. A prop costs one item of its kind, or diamonds if the player has none.
#include <algorithm>

#include "engine/core/Clock.h"
#include "peer/room/RoomServer.h"
#include "peer/server/PeerTables.h"

namespace {

using Seat = RoomServer::Seat;

// The values are sent to the client as failType, for props and for skills, so they can't be
// renumbered here alone.
enum Refusal { NotEnough = 2, CoolingDown = 3, NoFish = 9 };

struct Prop {
  const char* item;
  int diamondPrice;
  // Zero active seconds mark a prop that summons a fish. useProp chooses its branch and its
  // message by this value.
  double activeSeconds = 0, cooldownSeconds;
};
// The numbers are the price in diamonds, the active seconds and the cooldown seconds. propOf may
// still change the first two.
constexpr Prop kProps[] = {{"KELPORA_GROW_LOCK", 2, 15, 15},
                           {"KELPORA_GROW_ICE", 2, 5, 8},
                           {"KELPORA_GROW_CALL", 5, 0, 5},
                           {"KELPORA_GROW_FURY", 5, 12, 12}};

Value zoneRow(const RoomServer& room) { return roomRow("zones", "id", room.zone); }

// Gives the id of the first gold kind in the table, or an empty value if the table has none.
Value goldFishKind() {
  for (const Value& kind : roomTable("fish"))
    if (kind["type"] == "EFT_Gold") return kind["id"];
  return {};
}

// Some cannon skins make the common props cheaper, and the ice last longer. Any other prop is the
// one that summons the zone's boss.
Prop propOf(const RoomServer& room, const Seat& seat, int propId) {
  // The projection turns the item name of each row into its id, so that the rows can be compared
  // with the number from the request.
  const auto found =
      std::ranges::find(kProps, propId, [](const Prop& prop) { return idOf(prop.item); });
  // This prop has no item name of its own. Its price comes from the zone, and its zero active
  // seconds lead useProp to the summoning branch.
  if (found == std::end(kProps)) return {"", int(zoneRow(room)["summonPrice"].toInt()), 0, 10};
  Prop prop = *found;
  // Fractions count in full: a price of 5 with a factor of 0.5 becomes 3 diamonds, not 2.
  prop.diamondPrice = int(roundedUp(prop.diamondPrice * room.cannonSkin(seat).propPriceFactor));
  // The seconds of the skin are added to the 5 from the table. useProp takes both the freezing
  // time and the reported lifeTime from the sum.
  if (propId == idOf("KELPORA_GROW_ICE"))
    prop.activeSeconds +=
        lobbyRow("CannonConfig", "id", seat.playerState["cannonType"])["iceSkillTime"].toInt();
  return prop;
}

// Whether the player can use the lock or the fury for free. The zone names an item whose
// count is the time until which he can.
bool isPropFree(RoomServer& room, const Seat& seat, int propId) {
  const char* freeUntilField = propId == idOf("KELPORA_GROW_LOCK")   ? "freeLockUntil"
                               : propId == idOf("KELPORA_GROW_FURY") ? "freeFuryUntil"
                                                                     : "";
  // The count is a time in seconds, so the milliseconds of the clock are divided by 1000. At the
  // very second that is stored, the free time is already over.
  return room.inventory(seat)[idOf(zoneRow(room)[freeUntilField].toText())] > wallMillis() / 1000;
}

void refuse(RoomServer& room, const Seat& seat, int propId, Refusal refusal) {
  room.send(seat, "KVOR_USER_PROP_FAIL_ACKC", {{"failType", int(refusal)}, {"propType", propId}});
}

// Checks the cooldown first, then the price. Both refusals return before anything is paid or a new
// cooldown starts. After that the prop either gets an active time or summons a fish, and the whole
// room is told.
void useProp(RoomServer& room, Seat& seat, const Value& request) {
  const int propId = int(request["propType"].toInt());
  const Prop prop = propOf(room, seat, propId);
  // The cooldown is kept per seat and prop, as an age of the room. A request at exactly that age
  // is accepted.
  if (room.ageMillis() < seat.propReadyAt[propId]) return refuse(room, seat, propId, CoolingDown);
  // An owned item goes before diamonds. A player who has one pays with it even while the prop
  // would be free for him.
  const int currencyId = room.inventory(seat)[propId] > 0 ? propId : idOf("DIAMOND");
  // This has to be a reference: the subtraction below changes the inventory itself, and goodsCnt
  // then reports what is left.
  int64_t& ownedAmount = room.inventory(seat)[currencyId];
  const int price = currencyId == propId             ? 1
                    : isPropFree(room, seat, propId) ? 0
                                                     : prop.diamondPrice;
  if (ownedAmount < price) return refuse(room, seat, propId, NotEnough);
  ownedAmount -= price;
  // The cooldown counts from the use, not from the end of the effect. Ice without extra seconds
  // lasts 5 s and can be used again after 8 s, which leaves a gap of 3 s.
  seat.propReadyAt[propId] = room.ageMillis() + int64_t(prop.cooldownSeconds * 1000);
  room.countForLobbyTasks(seat, {prop.item});
  // The prop id is passed as the subtype, so the task advances only if it asks for this very prop.
  room.advanceNewPlayerTask(seat, RoomServer::kGoldFishOrPropTask, {propId});

  Value message{{"seat", seat.number},
                {"propType", propId},
                {"cdTime", int(prop.cooldownSeconds * 1000)},
                {"goodsType", currencyId},
                {"goodsCnt", ownedAmount}};
  // Props with an active time end here with their own message. What follows is only for the two
  // kinds of summoning.
  if (prop.activeSeconds) {
    const int activeMillis = int(prop.activeSeconds * 1000);
    message.merge({{"startTime", room.millisSinceSeasonStart()}, {"lifeTime", activeMillis}});
    if (propId == idOf("KELPORA_GROW_ICE")) room.freezeFish(activeMillis);
    return room.broadcast("KVOR_USER_PROP_ACKC", message);
  }
  const bool summonsGoldFish = propId == idOf("KELPORA_GROW_CALL");
  // The fish is summoned before the message is completed, because its position and start time are
  // part of the message.
  const RoomServer::Fish summonedFish =
      room.summon(summonsGoldFish ? goldFishKind() : room.summonableBossKindId(), 1.5);
  message.merge(
      {{"x", summonedFish.x}, {"y", summonedFish.y}, {"activedTime", summonedFish.startTime}});
  room.broadcast("KVOR_USER_PROP_SUMMON_ACKC", message);
}

// Type 100 is the hook, which pulls one fish and stuns it. Any other type is treated as the
// lightning, which costs gold and creates a bullet.
void useSkill(RoomServer& room, Seat& seat, const Value& request) {
  constexpr int kHookSkillType = 100, kCooldownMillis = 5000, kPullMillis = 1400,
                kStunMillis = 4000;
  const int skillType = int(request["energySkillType"].toInt());
  // Only the first fish of the list is used, for both skills.
  const int64_t fishId = request["attackFishId"][0].toInt();
  // The fish may have left the room since the player aimed. This is checked before the lightning
  // takes any gold.
  if (!room.fishById.contains(int(fishId)))
    return room.send(seat, "KVOR_USE_ENERGY_SKILL_FAIL_ACKC",
                     {{"energySkillType", skillType}, {"failType", int(NoFish)}});
  Value message{{"seat", seat.number},
                {"energySkillType", skillType},
                {"costEnergy", skillType == kHookSkillType ? 100 : 150},
                {"cdTime", kCooldownMillis},
                {"startTime", room.millisSinceSeasonStart()}};
  if (skillType == kHookSkillType) {
    // Each of the seats 0 to 3 has its own target point: x is 48,000 for seats 0 and 3 and 80,000
    // for 1 and 2, y is 25,000 for seats 0 and 1 and 47,000 for 2 and 3.
    const Value hookedFish{{"grapFishId", fishId},
                           {"destinationX", seat.number % 3 ? 80'000 : 48'000},
                           {"destinationY", seat.number < 2 ? 25'000 : 47'000},
                           {"runTime", kPullMillis}};
    message.set("energySkillHook",
                {{"grapFishInfo", Value::list({hookedFish})}, {"dizzniss", kStunMillis}});
  } else {
    // At cannon level 50 the lightning costs 5,000 gold.
    const int64_t cost = 100 * RoomServer::cannonLevel(seat);
    room.gold(seat) -= cost;
    // The three lists describe one bullet with its speed and its first target. More targets are
    // added later, in strikeWithLightning.
    message.merge({{"costFishCoin", cost},
                   {"energyChainLighting",
                    {{"bulletId", Value::list({room.createBullet(seat, 0)})},
                     {"speed", Value::list({90'000})},
                     {"lockFishId", Value::list({fishId})}}}});
  }
  room.broadcast("KVOR_USE_ENERGY_SKILL_SUCCESS_ACKC", message);
}

// The lightning hits several fish, and catches some of them.
void strikeWithLightning(RoomServer& room, Seat& seat, const Value& request) {
  constexpr size_t kMaxFish = 6;
  Value struckFishIds = request["fishId"];
  // Fills the client's list up to six fish. Only fish that started more than 3 s ago are added,
  // and the first named fish is left out so that it isn't struck twice.
  for (const auto& [id, fish] : room.fishById)
    if (struckFishIds.size() < kMaxFish && fish.startTime + 3000 < room.millisSinceSeasonStart() &&
        struckFishIds[0] != id)
      struckFishIds.push(id);
  room.broadcast("KVOR_CHAIN_LIGHTING_BULLET_BOMB_ACKC",
                 {{"seat", seat.number}, {"fishId", struckFishIds}});
  // The catches follow one second after the message. The ids are copied into the callback, because
  // the local list is gone by then, while the room and the seat are only referenced.
  room.after(1, seat, [&room, &seat, struckFishIds] {
    for (const Value& id : struckFishIds)
      if (room.happens(0.5)) room.catchFish(seat, int(id.toInt()));
  });
}

const bool areHandlersRegistered =
    RoomServer::registerHandlers({{"kvor_user_prop", useProp},
                                  {"kvor_use_energy_skill", useSkill},
                                  {"kvor_chain_lighting_bullet_bomb", strikeWithLightning}});

}  // namespace
