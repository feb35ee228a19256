// The boxes of the pirates: players open them, and sell old keys and sealed boxes.
#include "peer/lobby/Trades.h"
#include "peer/room/ItemExchange.h"
#include "peer/server/PeerTables.h"

namespace {

using Seat = RoomServer::Seat;

// The box, the key and the rewards go into one list of signed counts, so exchangeItems gets the
// cost and the gain in a single call. If its result is false, the player only gets the refusal.
void openBox(RoomServer& room, Seat& seat, const Value& request) {
  const int boxId = int(request["bagId"].toInt());
  const bool isSealed = boxId == idOf("Seal_Box");
  ItemChanges changes{{boxId, -1}};
  // A sealed box also uses up one key. The other box costs only itself.
  if (isSealed) changes.emplace_back(idOf("Old_Key"), -1);
  std::string itemsText;
  const Value rewards = roomTable("rewards");
  for (const Field& item : rewards[isSealed ? "FengYinBox" : "CaptainReward"].fields()) {
    changes.emplace_back(idOf(item.name), item.value.toInt());
    // The separator goes in front of each item but the first, so the text has no semicolon at
    // either end.
    itemsText += (itemsText.empty() ? "" : ";") + idAndCountText(idOf(item.name), item.value);
  }
  if (!exchangeItems(room.inventory(seat), changes))
    return room.send(seat, "GIFT_BAG_USE_ACKC", {{"result", false}, {"msg", "道具不足"}});
  room.sendWithTotals(seat, "GIFT_BAG_USE_ACKC",
                      {{"result", true}, {"bagId", boxId}, {"num", 1}, {"msg", itemsText}});
}

void sellKeysOrBoxes(RoomServer& room, Seat& seat, const Value& request) {
  // Five keys buy 3 green dragon balls, three boxes buy 300,000 gold. A sellId other than the
  // key's counts as boxes.
  const bool isOldKey = request["sellId"] == idOf("Old_Key");
  Value reply = isOldKey ? exchangeItems(room.inventory(seat),
                                         {{idOf("Old_Key"), -5}, {idOf("DRAGON_BALL_GREEN_ID"), 3}})
                         : exchangeItems(room.inventory(seat),
                                         {{idOf("Seal_Box"), -3}, {idOf("GOLD"), 300'000}});
  const int refusalCode = reply ? 0 : 1;
  // The result of a failed exchange is replaced by an empty record, so that resultId can be set in
  // both cases.
  if (refusalCode) reply = Value::record();
  reply.set("resultId", refusalCode);
  room.sendWithTotals(seat, "ARCHAEOLOGY_SELL_ACKC", reply);
}

const bool areHandlersRegistered = RoomServer::registerHandlers(
    {{"gift_bag_use", openBox}, {"archaeology_sell", sellKeysOrBoxes}});

}  // namespace
