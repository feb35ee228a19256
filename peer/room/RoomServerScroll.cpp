// The scroll of nine thunders: a draw costs edicts and gives the item of a random cell.
#include "peer/room/ItemExchange.h"

namespace {

const bool scroll = RoomServer::registerHandlers({
    {"dispatch_award",
     [](RoomServer& room, RoomServer::Seat& seat, const Value& request) {
       constexpr int kTooFew = 1;
       const Value scroll = room.repliesFromFile("dispatch_info")["DISPATCH_INFO_ACKC"];
       const int64_t times = request["times"].toInt();
       Changes changes{{idOf("Nine_Thunder_Edict"), -times * scroll["lotteryConsume"].toInt()}};
       Value cells = Value::list();
       for (int64_t draw = 0; draw < times; ++draw) {
         const auto cell = room.randomOrFact("cell", 10);
         changes.emplace_back(scroll["growId"][cell - 1].toInt(),
                              scroll["growValue"][cell - 1].toInt());
         cells.push(cell);
       }
       Value reply = exchangeItems(room.inventory(seat), changes);
       if (!reply) return room.send(seat, "DISPATCH_AWARD_ACKC", {{"resultId", kTooFew}});
       reply.merge({{"resultId", 0}, {"showId", cells}});
       room.sendWithTotals(seat, "DISPATCH_AWARD_ACKC", reply);
     }},
});

}  // namespace
