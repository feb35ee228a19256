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
  const auto multiplier = room.randomOrFact("beadTimes", 3);
  room.gold(seat) += room.fishValue(fish, seat);
  room.broadcast(
      "KVOR_BOSS_FISH_CATCH_ACKC",
      {{"seat", seat.number},
       {"gold", room.gold(seat)},
       {"bulletLevel", RoomServer::cannonLevel(seat)},
       {"fishId", Value::list({fish.id})},
       {"bossType", 5},
       {"nuwaSpiritRate", multiplier},
       {"dropGoodsInfo",
        Value::list({giveItem(room, seat, kBeads[room.randomOrFact("bead", 5) - 1], 2 * multiplier),
                     giveItem(room, seat, "Sheng_LingZhu", 1)})}});
}

// What the game of each god shows.
Value bonusGameRecord(int64_t godId, int64_t win) {
  const int iceId = idOf("KELPORA_GROW_ICE"), goldId = idOf("GOLD");
  const auto hand = [](bool isOtherHand, int firstCard) {
    return Value{{"takeOut", isOtherHand},
                 {"pokers", Value::list({firstCard, firstCard + 1, firstCard + 2})}};
  };
  switch (godId) {
    case 2:  // the god of fortune
      return {{"showId", Value::list({0, 1, 0, 0, 1, 0, 0})},
              {"growId", Value::list({goldId, goldId, goldId, goldId, goldId, goldId, goldId})},
              {"growCnt", Value::list({1, 1, 1, 1, 1, 1, 1})}};
    case 3:  // the sea god
      return {{"showId", Value::list({3, 1})},
              {"growId", Value::list({iceId, goldId})},
              {"growCnt", Value::list({2, win})}};
    case 4:  // the god of gambling
      return {{"showId", Value::list({3, 5})}};
    case 6:  // the fire god: one of three hands is the player's
      return {{"showId", Value::list({0, 2, 0})},
              {"pokerInfo", Value::list({hand(true, 3), hand(false, 35), hand(true, 22)})}};
    default:
      return Value::record();
  }
}

// The wins fit what the games show, and on average what the shots have cost. The wine god also
// calls drunk fish.
void catchGod(RoomServer& room, Seat& seat, const Fish& fish) {
  constexpr int kMultiples[] = {888, 300, 100, 800, 250, 600}, kWineGodId = 5,
                kDrunkFishKindId = 91;
  const int64_t godId = room.randomOrFact("god", 6);
  const int64_t multiple =
      room.fact("godTimes").toInt(kMultiples[size_t(godId - 1) % std::size(kMultiples)]);
  const int64_t win = multiple * RoomServer::cannonLevel(seat);
  room.gold(seat) += win;
  room.countForLobbyTasks(seat, {"god" + std::to_string(godId)});
  const Value scoreItem = giveItem(room, seat, "YuZhi_Score", 5);
  room.broadcast("FISH_GOD_BOSS_CATCH_ACKC",
                 {{"seat", seat.number},
                  {"godId", godId},
                  {"gold", room.gold(seat)},
                  {"bulletLevel", RoomServer::cannonLevel(seat)},
                  {"fishId", fish.id},
                  {"dropGoodsInfo", Value::list({giveItem(room, seat, "KELPORA_GROW_ICE", 2)})},
                  {"godTotalAward",
                   {{"growId", Value::list({idOf("GOLD"), scoreItem["goodsId"]})},
                    {"growCnt", Value::list({win, scoreItem["goodsCnt"]})},
                    {"goldMulti", multiple}}},
                  {"godTypeAward", bonusGameRecord(godId, win)}});
  for (int i = 0; godId == kWineGodId && i < 4; ++i) room.summon(kDrunkFishKindId, 10 + 2 * i);
}

const bool areCatchesRegistered =
    RoomServer::registerCatchHandlers({{"nvwa", giveBeads}, {"shengjiang", catchGod}});

}  // namespace
