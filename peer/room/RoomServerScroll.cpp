// The scroll of nine thunders: a draw costs edicts and gives the item of a random cell.
#include "peer/room/ItemExchange.h"

namespace {

const bool areHandlersRegistered = RoomServer::registerHandlers({
    {"dispatch_award",
     [](RoomServer& room, RoomServer::Seat& seat, const Value& request) {
       constexpr int kTooFewEdictsCode = 1;
       // The price of a draw and the ten prizes come from the same reply, so they match what this
       // reply shows.
       const Value scrollInfo = room.repliesFromFile("dispatch_info")["DISPATCH_INFO_ACKC"];
       const int64_t times = request["times"].toInt();
       // The price of all draws is one entry: three draws at 2 edicts each give -6.
       ItemChanges changes{
           {idOf("Nine_Thunder_Edict"), -times * scrollInfo["lotteryConsume"].toInt()}};
       Value cellNumbers = Value::list();
       for (int64_t draw = 0; draw < times; ++draw) {
         // Cells are numbered from 1, but the prize lists start at 0, hence the subtraction below.
         const auto cellNumber = room.randomOrFact("cell", 10);
         changes.emplace_back(scrollInfo["growId"][cellNumber - 1].toInt(),
                              scrollInfo["growValue"][cellNumber - 1].toInt());
         cellNumbers.push(cellNumber);
       }
       // All cells are drawn before the payment. If the edicts don't suffice, the draws are
       // dropped and only the code is sent.
       Value reply = exchangeItems(room.inventory(seat), changes);
       if (!reply) return room.send(seat, "DISPATCH_AWARD_ACKC", {{"resultId", kTooFewEdictsCode}});
       // The client gets the cells in the order of the draws, with repeated cells listed again.
       reply.merge({{"resultId", 0}, {"showId", cellNumbers}});
       room.sendWithTotals(seat, "DISPATCH_AWARD_ACKC", reply);
     }},
});

}  // namespace
