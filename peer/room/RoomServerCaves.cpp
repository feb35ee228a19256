// The caves, shrines and treasuries that players open with a zone's score. The more expensive ones
// contain more gold and a better warhead.
#include "peer/room/ItemExchange.h"

namespace {

// The rules that differ between the zones; openCave does the rest. Zones with three costs leave
// the fourth at 0, which openCave takes as no such cave.
struct CaveRules {
  const char *replyMessage, *typeField, *scoreItem;
  // By their types, from 1. They must match the zone's file in peer/answers/.
  int64_t costs[4];
};

// The rules are a template argument, so each zone gets a plain function of its own that fits the
// handler table. They are passed by reference and therefore need static storage, as the constants
// below have.
template <const CaveRules& rules>
void openCave(RoomServer& room, RoomServer::Seat& seat, const Value& request) {
  // Types outside the table get cost 0 instead of reading past its ends.
  const int64_t caveType = request[rules.typeField].toInt(),
                cost = caveType >= 1 && caveType <= std::ssize(rules.costs)
                           ? rules.costs[caveType - 1]
                           : 0;
  Value reply;
  // Without a cost there is no exchange, and the empty reply leads to the same refusal as too
  // little score. Type 2 at a cost of 500 gives 250,000 gold and the warhead one id above the
  // first, so the warhead ids must follow each other.
  if (cost)
    reply =
        exchangeItems(room.inventory(seat), {{idOf(rules.scoreItem), -cost},
                                             {idOf("GOLD"), 500 * cost},
                                             {idOf("TORPEDO_BRONDE_ID") + int(caveType) - 1, 1}});
  // Must be read before the refusal text replaces the reply.
  const bool isOpen = bool(reply);
  if (!isOpen) reply = {{"msg", "积分不足"}};
  reply.merge({{"result", isOpen}, {rules.typeField, caveType}});
  room.sendWithTotals(seat, rules.replyMessage, reply);
}

constexpr CaveRules kDemonCaves{
    "FISH_DEMON_CAVE_OPEN_ACKC", "demonCaveType", "Demon_Integral", {100, 500, 2000}},
    kGodCaves{"FISH_GOD_CAVE_OPEN_ACKC", "godCaveType", "YuZhi_Score", {100, 500, 2000}},
    kMonkeyCaves{"FISH_MONKEY_DRAGON_CAVE_OPEN_ACKC",
                 "dragonCaveType",
                 "monkey_Integral",
                 {100, 500, 2000, 10000}},
    kPirateTreasuries{
        "SHIPMASTER_TREASURE_OPEN_ACKC", "treasureId", "Pirate_Integral", {100, 500, 1000}};

const bool areHandlersRegistered =
    RoomServer::registerHandlers({{"fish_demon_cave_open", openCave<kDemonCaves>},
                                  {"fish_god_cave_open", openCave<kGodCaves>},
                                  {"fish_monkey_dragon_cave_open", openCave<kMonkeyCaves>},
                                  {"shipmaster_treasure_open", openCave<kPirateTreasuries>}});

}  // namespace
