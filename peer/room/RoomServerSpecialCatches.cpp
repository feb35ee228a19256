// The catch of the octopus, which starts a bonus game, and catches that have their own message.
#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;
using Fish = RoomServer::Fish;

// Each load of the octopus is sold for the won coins, so the player's choice doesn't matter.
void tradeWithOctopus(RoomServer& room, Seat& seat, const Fish& fish) {
  // The division drops the rest: a win of 1000 gives goods worth 333 each.
  const int64_t win = room.fishValue(fish, seat), goodsValue = win / 3;
  room.gold(seat) += win;
  room.inventory(seat)[idOf("KELPORA_GROW_ICE")] += 2;
  Value groups = Value::list(), events = Value::list();
  // Three groups get three goods each. The item ids run from 1 to 5 and start again: in group 3
  // they are 4, 5 and 1. The rates are -10, 0 and 10 percent, so goods worth 333 show 300, 333 and
  // 366, and a group adds up to about the whole win.
  for (int groupId = 1; groupId <= 3; ++groupId) {
    Value goods = Value::list();
    for (int i = 0; i < 3; ++i)
      goods.push({{"itemId", (groupId + i) % 5 + 1},
                  {"originalValue", goodsValue},
                  {"rateAll", 10 * i - 10},
                  {"realValue", goodsValue + goodsValue * (10 * i - 10) / 100}});
    groups.push({{"groupId", groupId}, {"items", goods}});
  }
  // The random number is cut to 0 to 18, so the item ids are 1 to 19. The prop ids overlap: 1 to
  // 3, then 2 to 4, then 3 to 5.
  for (int eventIndex = 0; eventIndex < 3; ++eventIndex)
    events.push({{"itemId", 1 + int(room.randomBetween(0, 18.9))},
                 {"propIds", Value::list({1 + eventIndex, 2 + eventIndex, 3 + eventIndex})},
                 {"propRates", Value::list({10, -8, 0})}});
  // Ids and values are separate lists that belong together by position. The gold and the two
  // pieces of ice were already added above, so the amounts written here must be kept equal to
  // those.
  room.broadcast(
      "FISH_OCTOPUS_CATCH_ACKC",
      {{"seat", seat.number},
       {"gold", room.gold(seat)},
       {"fishId", Value::list({fish.id})},
       {"bulletLevel", RoomServer::cannonLevel(seat)},
       {"goldMulti", room.baseValue(fish)},
       {"specialGrowId", Value::list({idOf("GOLD"), idOf("KELPORA_GROW_ICE")})},
       {"specialGrowValue", Value::list({win, 2})},
       {"dropGoodsInfo", Value::list({{{"goodsId", idOf("KELPORA_GROW_ICE")}, {"goodsCnt", 2}}})},
       {"showGrowId", Value::list({idOf("KELPORA_GROW_ICE"), idOf("DIAMOND")})},
       {"itemGroup", groups},
       {"eventInfo", events}});
}

// Pays the value of the fish, but reports it with its own message. Some of these messages contain
// the won coins.
void payAndReport(RoomServer& room, Seat& seat, const Fish& fish, const char* catchMessage,
                  bool containsWin = true) {
  const int64_t win = room.fishValue(fish, seat);
  room.gold(seat) += win;
  // The gold is read after the payment, so the message shows the new balance.
  Value record{{"seat", seat.number},
               {"gold", room.gold(seat)},
               {"fishId", fish.id},
               {"bulletLevel", RoomServer::cannonLevel(seat)}};
  // The flag chooses between two message layouts. Without the win, the counts of the drops also
  // have another field name.
  if (containsWin) record.set("fishGold", win);
  room.giveDrops(seat, fish, record, "growId", containsWin ? "growValue" : "growCnt");
  room.broadcast(catchMessage, record);
}

void openBlackHole(RoomServer& room, Seat& seat, const Fish& fish) {
  // The player gets twice the value of the caught fish. The swallowed ones add nothing to it.
  const int64_t win = 2 * room.fishValue(fish, seat);
  room.gold(seat) += win;
  // The caught fish comes first in the list. The others have already been taken out of the room
  // when their ids are added, and are only named so that the client can remove them too.
  Value swallowedIds = Value::list({fish.id});
  for (const Fish& other : room.removeVisibleCommonFish(8)) swallowedIds.push(other.id);
  room.broadcast("FISH_BLACK_HOLE_CATCH_ACKC", {{"seat", seat.number},
                                                {"gold", room.gold(seat)},
                                                {"fishIds", swallowedIds},
                                                {"holeGold", win},
                                                {"bulletLevel", RoomServer::cannonLevel(seat)}});
}

// This catch pays no gold of its own. The player gets only the drops, listed under the field names
// of this message.
void robCaptain(RoomServer& room, Seat& seat, const Fish& fish) {
  Value message{{"seat", seat.number}, {"fishId", fish.id}};
  room.giveDrops(seat, fish, message, "goodsId", "goodsCnt");
  room.broadcast("FISH_SHIPMASTER_CATCH_ACKC", message);
}

// The lambdas give payAndReport the signature of a catch handler and fix the message for each
// type. The last two pass false, because their messages don't contain the won coins.
const bool areCatchesRegistered = RoomServer::registerCatchHandlers(
    {{"EFT_Octopus", tradeWithOctopus},
     {"EFT_Bubble",
      [](RoomServer& room, Seat& seat, const Fish& fish) {
        payAndReport(room, seat, fish, "FISH_BUBBLE_CATCH_ACKC");
      }},
     {"EFT_Fragment",
      [](RoomServer& room, Seat& seat, const Fish& fish) {
        payAndReport(room, seat, fish, "FISH_FRAGMENT_CATCH_ACKC");
      }},
     {"EFT_ColorCard",
      [](RoomServer& room, Seat& seat, const Fish& fish) {
        payAndReport(room, seat, fish, "KVOR_CATCH_COLOR_FISH_ACKC", false);
      }},
     {"EFT_Omnipotent_card",
      [](RoomServer& room, Seat& seat, const Fish& fish) {
        payAndReport(room, seat, fish, "KVOR_UNIVERSAL_RICH_FISH_CATCH_ACKC", false);
      }},
     {"EFT_BlackHole", openBlackHole},
     {"EFT_ShipMaster", robCaptain}});

}  // namespace
