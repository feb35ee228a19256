// The catches of NvWa and of the gods. Each starts a bonus game in the client.
#include <iterator>

#include "peer/room/RoomServer.h"

namespace {

using Seat = RoomServer::Seat;
using Fish = RoomServer::Fish;

Value giveItem(RoomServer& room, const Seat& seat, std::string_view item, int64_t count) {
  room.inventory(seat)[idOf(item)] += count;
  return {{"goodsId", idOf(item)}, {"goodsCnt", count}};
}

// The player wins one of the five kinds of beads, times a random number. The client shows this on a
// wheel.
void giveBeads(RoomServer& room, Seat& seat, const Fish& fish) {
  static constexpr const char* kBeads[] = {"Shui_LingZhu", "Huo_LingZhu", "Feng_LingZhu",
                                           "Lei_LingZhu", "Tu_LingZhu"};
  const auto rate = room.randomOrFact("beadTimes", 3);
  room.gold(seat) += room.fishValue(fish, seat);
  room.broadcast(
      "KVOR_BOSS_FISH_CATCH_ACKC",
      {{"seat", seat.number},
       {"gold", room.gold(seat)},
       {"bulletLevel", RoomServer::level(seat)},
       {"fishId", Value::list({fish.id})},
       {"bossType", 5},
       {"nuwaSpiritRate", rate},
       {"dropGoodsInfo",
        Value::list({giveItem(room, seat, kBeads[room.randomOrFact("bead", 5) - 1], 2 * rate),
                     giveItem(room, seat, "Sheng_LingZhu", 1)})}});
}

// What the game of each god shows.
Value bonusGameRecord(int64_t god, int64_t win) {
  const int ice = idOf("KELPORA_GROW_ICE"), gold = idOf("GOLD");
  const auto hand = [](bool isGiven, int first) {
    return Value{{"takeOut", isGiven}, {"pokers", Value::list({first, first + 1, first + 2})}};
  };
  switch (god) {
    case 2:
      return {{"showId", Value::list({0, 1, 0, 0, 1, 0, 0})},
              {"growId", Value::list({gold, gold, gold, gold, gold, gold, gold})},
              {"growCnt", Value::list({1, 1, 1, 1, 1, 1, 1})}};
    case 3:
      return {{"showId", Value::list({3, 1})},
              {"growId", Value::list({ice, gold})},
              {"growCnt", Value::list({2, win})}};
    case 4:
      return {{"showId", Value::list({3, 5})}};
    case 6:
      return {{"showId", Value::list({0, 2, 0})},
              {"pokerInfo", Value::list({hand(true, 3), hand(false, 35), hand(true, 22)})}};
    default:
      return Value::record();
  }
}

// The wins fit what the games show, and on average what the shots have cost. The wine god also
// calls drunk fish.
void catchGod(RoomServer& room, Seat& seat, const Fish& fish) {
  constexpr int kMultiples[] = {888, 300, 100, 800, 250, 600}, kWineGod = 5, kDrunkFish = 91;
  const int64_t god = room.randomOrFact("god", 6);
  const int64_t multiple =
      room.fact("godTimes").toInt(kMultiples[size_t(god - 1) % std::size(kMultiples)]);
  const int64_t win = multiple * RoomServer::level(seat);
  room.gold(seat) += win;
  const Value score = giveItem(room, seat, "YuZhi_Score", 5);
  room.broadcast("FISH_GOD_BOSS_CATCH_ACKC",
                 {{"seat", seat.number},
                  {"godId", god},
                  {"gold", room.gold(seat)},
                  {"bulletLevel", RoomServer::level(seat)},
                  {"fishId", fish.id},
                  {"dropGoodsInfo", Value::list({giveItem(room, seat, "KELPORA_GROW_ICE", 2)})},
                  {"godTotalAward",
                   {{"growId", Value::list({idOf("GOLD"), score["goodsId"]})},
                    {"growCnt", Value::list({win, score["goodsCnt"]})},
                    {"goldMulti", multiple}}},
                  {"godTypeAward", bonusGameRecord(god, win)}});
  for (int i = 0; god == kWineGod && i < 4; ++i) room.summon(kDrunkFish, 10 + 2 * i);
}

const bool catches = RoomServer::registerCatches({{"nvwa", giveBeads}, {"shengjiang", catchGod}});

}  // namespace
