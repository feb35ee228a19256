// Dragon eggs, smashed for monkey coins: each holds the same.
#include "peer/room/RoomServer.h"

namespace {

constexpr int64_t kPrice = 2'000'000;

// The constant is only there so that the call runs while the program sets up its globals, before
// any request can arrive.
const bool eggs = RoomServer::answers({
    {"monkey_coin_compound",
     [](RoomServer& room, RoomServer::Seat& seat, const Value& request) {
       enum { Lack = 1, NotSoMany };
       const int64_t eggs = request["dragonEgg"].toInt();
       int64_t& coins = room.purse(seat)[idOf("MONKEY_COIN_ID")];
       // The number of eggs is checked before the price, so a request for 3 eggs gets NotSoMany
       // even from a player without coins. Five eggs need 10,000,000 coins, and having exactly
       // that much is enough.
       const int refused = eggs != 1 && eggs != 5 ? NotSoMany : coins < eggs * kPrice ? Lack : 0;
       if (refused) return room.tell(seat, "MONKEY_COIN_COMPOUND_FAIL_ACKC", {{"failId", refused}});
       coins -= eggs * kPrice;
       Value ids = Value::list(), counts = Value::list();
       for (const auto& [name, count] :
            {std::pair{"GOLD", 100'000}, {"Monkey_Ling", 2000}, {"DRAGON_BALL_RED_ID", 1}}) {
         // Each count is multiplied by the number of eggs: five give 500,000 GOLD, 10,000
         // Monkey_Ling and 5 DRAGON_BALL_RED_ID. The two lists grow together, so a goodsId and its
         // goodsCnt have the same position.
         room.purse(seat)[idOf(name)] += eggs * count;
         ids.push(idOf(name));
         counts.push(eggs * count);
       }
       room.tellAll(
           "MONKEY_COIN_COMPOUND_ACKC",
           {{"seat", seat.number}, {"monkeyCoin", coins}, {"goodsId", ids}, {"goodsCnt", counts}});
     }},
});

}  // namespace
