// The caves, shrines and treasuries that players open with a zone's score. The more expensive ones
// contain more gold and a better warhead.
#include "peer/room/ItemExchange.h"

namespace {

struct Caves {
  const char *reply, *typeField, *scoreItem;
  // By their types, from 1. They must match the zone's file in peer/answers/.
  int64_t costs[4];
};

template <const Caves& caves>
void openCave(RoomServer& room, RoomServer::Seat& seat, const Value& request) {
  const int64_t type = request[caves.typeField].toInt(),
                cost = type >= 1 && type <= std::ssize(caves.costs) ? caves.costs[type - 1] : 0;
  Value reply;
  if (cost)
    reply = exchangeItems(room.inventory(seat), {{idOf(caves.scoreItem), -cost},
                                                 {idOf("GOLD"), 500 * cost},
                                                 {idOf("TORPEDO_BRONDE_ID") + int(type) - 1, 1}});
  const bool isOpen = bool(reply);
  if (!isOpen) reply = {{"msg", "积分不足"}};
  reply.merge({{"result", isOpen}, {caves.typeField, type}});
  room.sendWithTotals(seat, caves.reply, reply);
}

constexpr Caves kDemon{
    "FISH_DEMON_CAVE_OPEN_ACKC", "demonCaveType", "Demon_Integral", {100, 500, 2000}},
    kGods{"FISH_GOD_CAVE_OPEN_ACKC", "godCaveType", "YuZhi_Score", {100, 500, 2000}},
    kMonkey{"FISH_MONKEY_DRAGON_CAVE_OPEN_ACKC",
            "dragonCaveType",
            "monkey_Integral",
            {100, 500, 2000, 10000}},
    kPirates{"SHIPMASTER_TREASURE_OPEN_ACKC", "treasureId", "Pirate_Integral", {100, 500, 1000}};

const bool caves =
    RoomServer::registerHandlers({{"fish_demon_cave_open", openCave<kDemon>},
                                  {"fish_god_cave_open", openCave<kGods>},
                                  {"fish_monkey_dragon_cave_open", openCave<kMonkey>},
                                  {"shipmaster_treasure_open", openCave<kPirates>}});

}  // namespace
