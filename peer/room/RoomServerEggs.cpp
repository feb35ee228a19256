// Dragon eggs, which players smash for monkey coins. All of them contain the same.
#include "peer/room/ItemExchange.h"

namespace {

constexpr int64_t kPrice = 2'000'000;

const bool eggs = RoomServer::registerHandlers({
    {"monkey_coin_compound",
     [](RoomServer& room, RoomServer::Seat& seat, const Value& request) {
       enum { NotEnough = 1, WrongCount };
       const int64_t eggs = request["dragonEgg"].toInt();
       int64_t& coins = room.inventory(seat)[idOf("MONKEY_COIN_ID")];
       const int refusal = eggs != 1 && eggs != 5  ? WrongCount
                           : coins < eggs * kPrice ? NotEnough
                                                   : 0;
       if (refusal) return room.send(seat, "MONKEY_COIN_COMPOUND_FAIL_ACKC", {{"failId", refusal}});
       coins -= eggs * kPrice;
       Value message{{"seat", seat.number}, {"monkeyCoin", coins}};
       addItems(
           room.inventory(seat),
           {{"GOLD", 100'000 * eggs}, {"Monkey_Ling", 2000 * eggs}, {"DRAGON_BALL_RED_ID", eggs}},
           message, "goodsId", "goodsCnt");
       room.broadcast("MONKEY_COIN_COMPOUND_ACKC", message);
     }},
});

}  // namespace
