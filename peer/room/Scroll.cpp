// The scroll of nine thunders: a draw costs edicts and brings what is in one of its cells.
#include "peer/room/RoomServer.h"

namespace {

const bool scroll = RoomServer::answers({
    {"dispatch_award",
     [](RoomServer& room, RoomServer::Seat& seat, const Value& request) {
       constexpr int kTooFew = 1;
       const Value scroll = room.answersTo("dispatch_info")["DISPATCH_INFO_ACKC"];
       const int64_t times = request["times"].toInt(),
                     price = times * scroll["lotteryConsume"].toInt();
       const int edict = idOf("Nine_Thunder_Edict");
       Counts& purse = room.purse(seat);
       if (purse[edict] < price)
         return room.tell(seat, "DISPATCH_AWARD_ACKC", {{"resultId", kTooFew}});
       // The whole price is taken before the first draw, so edicts won below can't help to pay for
       // it.
       purse[edict] -= price;
       // The first entry of both lists is the cost, as a negative count. They are therefore one
       // entry longer than the list of cells.
       Value cells = Value::list(), ids = Value::list({edict}), counts = Value::list({-price});
       for (int64_t draw = 0; draw < times; ++draw) {
         // Cutting off the fraction gives an index from 0 to 9. A 7.3 picks index 7, which the
         // client is shown as cell 8.
         const auto cell = size_t(room.any(0, 9.9));
         const Value &id = scroll["growId"][cell], &count = scroll["growValue"][cell];
         purse[int(id.toInt())] += count.toInt();
         cells.push(cell + 1);
         ids.push(id);
         counts.push(count);
       }
       room.tell(
           seat, "DISPATCH_AWARD_ACKC",
           {{"resultId", 0}, {"addGrowId", ids}, {"addGrowValue", counts}, {"showId", cells}});
     }},
});

}  // namespace
