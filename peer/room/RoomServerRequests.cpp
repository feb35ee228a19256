// The basic requests in a room: its clock and state, plain shots, cannon levels and skins.
#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;

// The constant exists for its initializer, which registers the handlers when the program starts.
// The same holds for the two constants below.
const bool areClockHandlersRegistered = RoomServer::registerHandlers({
    {"kvor_cur_strp",
     [](RoomServer& room, Seat& seat, const Value&) {
       // The same clock gives the start times of props and skills, so the client can compare them
       // with this value.
       room.send(seat, "KVOR_CUR_STRP_ACKC", {{"curStep", room.millisSinceSeasonStart()}});
     }},
    {"kvor_sync", [](RoomServer& room, Seat& seat, const Value&) { room.sendRoomState(seat); }},
});

const bool areShotHandlersRegistered = RoomServer::registerHandlers({
    {"kvor_bullet_create",
     [](RoomServer& room, Seat& seat, const Value& shot) {
       // Only a shot that the room accepts counts for the tasks. A refused one is answered to the
       // shooter alone, with an empty message.
       if (room.shoot(seat, shot["angle"].toDouble()))
         room.countForLobbyTasks(seat, {"shot"});
       else
         room.send(seat, "KVOR_BULLET_CREATE_FAIL_ACKC", Value::record());
     }},
    {"kvor_bullet_bomb",
     [](RoomServer& room, Seat& seat, const Value& hit) {
       room.hit(seat, int(hit["fishId"].toInt()), int(hit["bulletId"].toInt()));
     }},
});

const bool areCannonHandlersRegistered = RoomServer::registerHandlers({
    {"fish_switch_cannon_level",
     [](RoomServer& room, Seat& seat, const Value& request) {
       const int64_t level = request["level"].toInt();
       // The level must lie within the limits of the room and must not exceed what the player has
       // unlocked. The limits themselves are allowed. A refusal goes only to the player, a change
       // to the whole room.
       if (level < room.minCannonLevel() || level > room.maxCannonLevel() ||
           level > seat.playerState["maxCannonLevel"].toInt())
         return room.send(seat, "FISH_SWITCH_CANNON_LEVEL_FAIL_ACKC", Value::record());
       seat.playerState.set("cannonLevel", level);
       room.broadcast("FISH_SWITCH_CANNON_LEVEL_ACKC", {{"seat", seat.number}, {"level", level}});
     }},
    {"fish_switch_cannon_type",
     [](RoomServer& room, Seat& seat, const Value& request) {
       // The type is kept in the player's state, where later lookups find it, such as the one for
       // the ice time of the skin.
       seat.playerState.set("cannonType", request["cannonType"]);
       room.broadcast("FISH_SWITCH_CANNON_TYPE_ACKC",
                      {{"seat", seat.number}, {"cannonType", request["cannonType"]}});
     }},
});

}  // namespace
