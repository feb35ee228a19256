// Requests about guns: shots with an active prop, wings and cannon power. For plain shots and
// cannon levels, see RoomServerRequests.cpp.
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

// One bullet for each locked fish, all for the price of one shot. Without locked fish, one bullet
// to the chosen point.
void shootWithProp(RoomServer& room, Seat& seat, const Value& shot) {
  const int propId = idOf(shot["isLock"].toBool() ? "KELPORA_GROW_LOCK" : "KELPORA_GROW_FURY");
  const int passThroughCount = room.cannonSkin(seat).shotRules(propId).passThroughNum;
  const size_t bulletCount = std::max<size_t>(shot["lockFishId"].size(), 1);
  // The strength of one shot is split over all bullets and over each fish that a bullet may hit,
  // which is one more than it passes through. With a multiplier of 6, three locked fish and a
  // pass-through count of 1, each hit has the factor 6 / 3 / 2 = 1, and the six possible hits add
  // up to 6 again.
  const double catchFactor =
      room.shotMultiplier(seat, propId) / double(bulletCount) / (passThroughCount + 1);
  Value bulletIds = Value::list();
  while (bulletIds.size() < bulletCount) {
    // Only the first bullet carries the price. createBullet() returns 0 if gold or race bullets
    // are lacking, and then it has taken nothing. The others cost 0 and race bullets are spent
    // after the loop, so a refusal comes at the first bullet, before anything is paid.
    const int bulletId = room.createBullet(seat, bulletIds.size() ? 0 : room.shotCost(seat, propId),
                                           catchFactor, passThroughCount);
    if (!bulletId) return room.send(seat, "KVOR_BULLET_CREATE_FAIL_ACKC", Value::record());
    bulletIds.push(bulletId);
  }
  room.spendRaceBullets(seat, propId);
  Value message{{"seat", seat.number},
                {"gold", room.gold(seat)},
                {"bulletId", bulletIds},
                {"cannonSkillTypeId", passThroughCount}};  // not 0: they pass through fish
  message.merge(shot);
  room.broadcast("KVOR_SPECIAL_BULLET_FIRE_CREATE_ACKC", message);
}

// Sets one field, then reads all three back from the player's state, so that the message is
// complete whichever of them has changed. The new wings count from the next shot, because
// shotMultiplier() reads them each time.
void changeWings(RoomServer& room, Seat& seat, const char* field, const Value& value) {
  seat.playerState.set(field, value);
  const Value& playerState = seat.playerState;
  const Value message{{"seat", seat.number},
                      {"wingId", playerState["useWingId"].toInt()},
                      {"wingUseLv", playerState["useWingLv"].toInt()},
                      {"maxWingLv", playerState["maxWingLv"].toInt()}};
  room.broadcast(
      std::string_view(field) == "useWingId" ? "FISH_SWITCH_WING_ACKC" : "FISH_SWITCH_WING_LV_ACKC",
      message);
}

const bool areHandlersRegistered = RoomServer::registerHandlers({
    {"kvor_special_bullet_fire_create", shootWithProp},
    {"fish_switch_wing",
     [](RoomServer& room, Seat& seat, const Value& request) {
       changeWings(room, seat, "useWingId", request["wingId"]);
     }},
    {"fish_switch_wing_lv",
     [](RoomServer& room, Seat& seat, const Value& request) {
       room.setFact("wingLevel", request["wingUseLv"]);
       changeWings(room, seat, "useWingLv", request["wingUseLv"]);
     }},
    {"fish_switch_cannon_power",
     [](RoomServer& room, Seat& seat, const Value& request) {
       // shotCost() multiplies by this value, so the next shot already has the new price.
       seat.playerState.set("cannonPower", request["power"]);
       room.broadcast("FISH_SWITCH_CANNON_POWER_ACKC",
                      {{"seat", seat.number}, {"power", request["power"]}});
     }},
});

}  // namespace
