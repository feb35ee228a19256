// Requests about guns: shots with an active prop, wings and cannon power. For plain shots and
// cannon levels, see RoomServerRequests.cpp.
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

// One bullet for each locked fish, all for the price of one shot. Without locked fish, one bullet
// to the chosen point.
void fireAt(RoomServer& room, Seat& seat, const Value& shot) {
  const int prop = idOf(shot["isLock"].toBool() ? "KELPORA_GROW_LOCK" : "KELPORA_GROW_FURY");
  const int passes = room.skin(seat).shots(prop).passThroughNum;
  const size_t count = std::max<size_t>(shot["lockFishId"].size(), 1);
  const double bulletMultiple = room.multiple(seat, prop) / double(count) / (passes + 1);
  Value bullets = Value::list();
  while (bullets.size() < count) {
    const int bullet =
        room.createBullet(seat, bullets.size() ? 0 : room.cost(seat, prop), bulletMultiple, passes);
    if (!bullet) return room.send(seat, "KVOR_BULLET_CREATE_FAIL_ACKC", Value::record());
    bullets.push(bullet);
  }
  room.useBullets(seat, prop);
  Value echo{{"seat", seat.number},
             {"gold", room.gold(seat)},
             {"bulletId", bullets},
             {"cannonSkillTypeId", passes}};
  echo.merge(shot);
  room.broadcast("KVOR_SPECIAL_BULLET_FIRE_CREATE_ACKC", echo);
}

void changeWings(RoomServer& room, Seat& seat, const char* field, const Value& value) {
  seat.record.set(field, value);
  const Value& record = seat.record;
  const Value wings{{"seat", seat.number},
                    {"wingId", record["useWingId"].toInt()},
                    {"wingUseLv", record["useWingLv"].toInt()},
                    {"maxWingLv", record["maxWingLv"].toInt()}};
  room.broadcast(
      std::string_view(field) == "useWingId" ? "FISH_SWITCH_WING_ACKC" : "FISH_SWITCH_WING_LV_ACKC",
      wings);
}

const bool guns = RoomServer::registerHandlers({
    {"kvor_special_bullet_fire_create", fireAt},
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
       seat.record.set("cannonPower", request["power"]);
       room.broadcast("FISH_SWITCH_CANNON_POWER_ACKC",
                      {{"seat", seat.number}, {"power", request["power"]}});
     }},
});

}  // namespace
