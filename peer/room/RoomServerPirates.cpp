// The boxes of the pirates: players open them, and sell old keys and sealed boxes.
#include "peer/PeerTables.h"
#include "peer/Trades.h"
#include "peer/room/ItemExchange.h"

namespace {

using Seat = RoomServer::Seat;

void openBox(RoomServer& room, Seat& seat, const Value& request) {
  const int box = int(request["bagId"].toInt());
  const bool isSealed = box == idOf("Seal_Box");
  Changes changes{{box, -1}};
  if (isSealed) changes.emplace_back(idOf("Old_Key"), -1);
  std::string won;
  const Value rewards = roomTable("rewards");
  for (const Field& item : rewards[isSealed ? "FengYinBox" : "CaptainReward"].fields()) {
    changes.emplace_back(idOf(item.name), item.value.toInt());
    won += (won.empty() ? "" : ";") + itemText(idOf(item.name), item.value);
  }
  if (!exchangeItems(room.inventory(seat), changes))
    return room.send(seat, "GIFT_BAG_USE_ACKC", {{"result", false}, {"msg", "道具不足"}});
  room.sendWithTotals(seat, "GIFT_BAG_USE_ACKC",
                      {{"result", true}, {"bagId", box}, {"num", 1}, {"msg", won}});
}

void sell(RoomServer& room, Seat& seat, const Value& request) {
  const bool isKey = request["sellId"] == idOf("Old_Key");
  Value reply = isKey ? exchangeItems(room.inventory(seat),
                                      {{idOf("Old_Key"), -5}, {idOf("DRAGON_BALL_GREEN_ID"), 3}})
                      : exchangeItems(room.inventory(seat),
                                      {{idOf("Seal_Box"), -3}, {idOf("GOLD"), 300'000}});
  const int refusal = reply ? 0 : 1;
  if (refusal) reply = Value::record();
  reply.set("resultId", refusal);
  room.sendWithTotals(seat, "ARCHAEOLOGY_SELL_ACKC", reply);
}

const bool trades =
    RoomServer::registerHandlers({{"gift_bag_use", openBox}, {"archaeology_sell", sell}});

}  // namespace
