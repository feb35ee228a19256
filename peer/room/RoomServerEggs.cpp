// Dragon eggs, which players smash for monkey coins. All of them contain the same, but each tenth
// one also gives an extra red ball.
#include "peer/room/ItemExchange.h"

namespace {

constexpr int64_t kEggPrice = 2'000'000, kEggsPerExtraBall = 10;

const bool areHandlersRegistered = RoomServer::registerHandlers({
    {"monkey_coin_compound",
     [](RoomServer& room, RoomServer::Seat& seat, const Value& request) {
       enum { NotEnough = 1, WrongCount };
       const int64_t eggCount = request["dragonEgg"].toInt();
       // This is a reference into the inventory, so the subtraction below changes the stored
       // balance, and the message then carries the reduced number.
       int64_t& monkeyCoins = room.inventory(seat)[idOf("MONKEY_COIN_ID")];
       // The count is checked before the price. A count of -1 would otherwise give a negative
       // price, pass the comparison and add coins instead of taking them.
       const int refusalCode = eggCount != 1 && eggCount != 5       ? WrongCount
                               : monkeyCoins < eggCount * kEggPrice ? NotEnough
                                                                    : 0;
       if (refusalCode)
         return room.send(seat, "MONKEY_COIN_COMPOUND_FAIL_ACKC", {{"failId", refusalCode}});
       monkeyCoins -= eggCount * kEggPrice;
       const int64_t smashedEggs = room.fact("smashedEggs").toInt() + eggCount;
       // Only the remainder is kept, while the extra ball below comes from the full sum. With 8
       // stored and 5 smashed, the sum is 13: one extra ball, and 3 stays for next time.
       room.setFact("smashedEggs", smashedEggs % kEggsPerExtraBall);
       Value message{{"seat", seat.number}, {"monkeyCoin", monkeyCoins}};
       addAndListItems(room.inventory(seat),
                       {{"GOLD", 100'000 * eggCount},
                        {"Monkey_Ling", 2000 * eggCount},
                        {"DRAGON_BALL_RED_ID", eggCount + smashedEggs / kEggsPerExtraBall}},
                       message, "goodsId", "goodsCnt");
       room.broadcast("MONKEY_COIN_COMPOUND_ACKC", message);
     }},
});

}  // namespace
