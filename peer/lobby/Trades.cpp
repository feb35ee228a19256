/*
 * Answers lobby purchase requests. A typical handler reads price and goods from a table or an
 * answer file and hands both to tryTrade(), which takes payment through tryPay() and then adds the
 * items through give(), writing them into the reply as well. The replies come back with either the
 * goods or a refusal in them. Handlers share the player's inventory and game.playerFacts, where
 * purchases are counted only after the trade has succeeded. addTradeHandlers() connects the
 * handlers to their request names.
 */
#include "peer/lobby/Trades.h"

#include "engine/core/Text.h"
#include "module/public/script/utils/Items.h"
#include "peer/server/GameServer.h"
#include "peer/server/PeerTables.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

// Keeps growId and growValue parallel: the amount at an index belongs to the id at the same index.
// A repeated id is added to its entry, so 5000 and then 200 of item 100001 become one entry of
// 5200. A new id is appended to both lists.
void addToMessage(Value& message, int id, int amount) {
  for (size_t i = 0; i < message["growId"].size(); ++i)
    if (message["growId"][i] == id) {
      Value& count = message.at("growValue").at(i);
      count = count.toInt() + amount;
      return;
    }
  message.at("growId").push(id);
  message.at("growValue").push(amount);
}

Value buyGoods(GameServer& game, const Value& request, Value replies) {
  const Value goods = shopGoods(request["id"]);
  const bool isForGold = goods.has("gold");
  // The result can be ignored because tryTrade() has already put a refusal into the replies, and
  // nothing else is recorded for these goods.
  tryTrade(game, idOf(isForGold ? "GOLD" : "DIAMOND"),
           goods[isForGold ? "gold" : "diamond"].toInt(), goods["prop"].toText(), replies);
  return replies;
}

Value buyVipPack(GameServer& game, const Value& request, Value replies) {
  Value pack;
  const Value shop = game.repliesFromFile("vip_shop_info")["VIP_SHOP_INFO_ACKC"];
  for (const Value& offer : shop["diamondShopDatas"])
    if (offer["id"] == request["id"]) pack = offer;
  // The purchase is counted only when the trade succeeds, so a refused request leaves the
  // diamondPack counter as it was.
  if (tryTrade(game, idOf("DIAMOND"), pack["costDiamond"].toInt(),
               idAndCountText(pack["growId"][0], pack["growValue"][0]), replies))
    countUp(game.playerFacts, "diamondPack", request["id"]);
  return replies;
}

Value changeName(GameServer& game, const Value& request, Value replies) {
  constexpr int kPrice = 20;
  // This is a reference into the inventory, so the subtraction below is the payment itself. A
  // player with exactly 20 diamonds can pay and keeps 0.
  int64_t& diamonds = game.inventories[game.playerId()][idOf("DIAMOND")];
  if (diamonds < kPrice)
    return Value{{"MODIFY_NICK_ACKC", {{"result", false}, {"msg", "钻石不足"}}}};
  diamonds -= kPrice;
  game.playerFacts.set("name", request["nick"]);
  return replies;
}

// Returns a row from one of the lists of the voyage (sailing), by its number.
Value sailingRow(GameServer& game, const char* listField, const Value& number) {
  const Value info = game.repliesFromFile("sailing_info")["SAILING_INFO_ACKC"];
  // Numbers start at 1 and list indexes at 0, so number 1 reads index 0. Callers must not pass a
  // number below 1.
  return info[listField][size_t(number.toInt() - 1)];
}

Value turnSailingWheel(GameServer& game, const Value& request, Value replies) {
  const Value wheel = sailingRow(game, "lotteryInfo", request["group"]);
  const Value& prize = wheel["items"][1];  // always the second prize
  // Here the currency is an item id from the wheel's row. On refusal the reply gets resultId 3 in
  // place of the default result and msg fields.
  tryTrade(game, wheel["consumeGrowId"][0], wheel["consumeValue"][0].toInt(),
           idAndCountText(prize["growId"][0], prize["value"][0]), replies, {{"resultId", 3}});
  return replies;
}

Value buySailingOffer(GameServer& game, const Value& request, Value replies) {
  const Value offer = sailingRow(game, "exchangeInfo", request["itemId"]);
  if (tryTrade(game, offer["consumeGrowId"][0], offer["consumeValue"][0].toInt(),
               idAndCountText(offer["awardGrowId"][0], offer["awardValue"][0]), replies,
               {{"resultId", 3}}))
    countUp(game.playerFacts, "sailed", request["itemId"]);
  return replies;
}

// The plate gives its prizes in order. Each costs twice as much as the previous one.
Value openAwardPlate(GameServer& game, const Value&, Value replies) {
  const Value info = game.repliesFromFile("limit_time_buy_info")["LIMIT_TIME_BUY_INFO_ACKC"];
  const Value& prizes = info["awardPlateDatas"];
  size_t prizeIndex = 0;
  while (prizeIndex < prizes.size() && prizes[prizeIndex]["alreadyLotteryAward"].toBool())
    ++prizeIndex;
  const Value& prize = prizes[prizeIndex];
  const int crystalsId = idOf("Crystals_Watch");
  // The next cost is worked out before the trade because both the saved facts and the reply need
  // it. A cost of 10 is followed by 20, and -1 means that no prize is left after this one.
  const int64_t cost = info["openAwardPlateNeedCost"].toInt(),
                nextCost = prizeIndex + 1 < prizes.size() ? 2 * cost : -1;
  if (!tryTrade(game, crystalsId, cost, idAndCountText(prize["itemId"], prize["itemNum"]), replies,
                {{"result", false}, {"msg", "水晶不足"}}))
    return replies;
  countUp(game.playerFacts, "plate", prize["lotteryId"]);
  // The plate record holds the counts by lotteryId and, beside them, the cost of the next opening.
  // Both change only after payment.
  game.playerFacts.at("plate").set("cost", nextCost);
  // This must follow the trade, since growValue reports the crystals left after the payment.
  replies.at("LIMIT_TIME_BUY_AWARD_PLATE_OPEN_ACKC")
      .merge({{"lotteryId", prize["lotteryId"]},
              {"awardGrowId", prize["itemId"]},
              {"awardGrowValue", prize["itemNum"]},
              {"openAwardPlateNeedCost", nextCost},
              {"growId", Value::list({crystalsId})},
              {"growValue", Value::list({game.inventories[game.playerId()][crystalsId]})}});
  return replies;
}

// The content of the four shelves after so many changes. Each shelf shows three items. The items
// in the list are for the four shelves in turn, and each change shows the next twelve.
Value shelfItemsAfter(int64_t changeCount, const Value& items) {
  constexpr size_t kShownItems = 4 * 3;
  Value shownItems = Value::list();
  // The index wraps around at the end of the list. With 30 items and 2 changes it starts at 24,
  // shows 24 to 29 and continues with 0 to 5. The list must not be empty, because its size is the
  // divisor.
  for (size_t i = 0; i < kShownItems; ++i)
    shownItems.push(items[(size_t(changeCount) * kShownItems + i) % items.size()]);
  return shownItems;
}

// Shows other items on the shelves. This costs diamonds, and is limited per day.
Value changeShelves(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_happy_purchase"),
              info = infoReplies["ACTIVE_HAPPY_PURCHASE_ACKC"];
  const int64_t changesToday = info["updateShelfCount"].toInt();
  // The limit is tested first, so a player who has reached it gets code 3 and isn't charged. Code
  // 1 means too few diamonds. With code 0, tryPay() has already taken the price.
  const int refusalCode = changesToday >= info["updateShelfLimitCount"].toInt()             ? 3
                          : !tryPay(game, idOf("DIAMOND"), info["updateShelfCost"].toInt()) ? 1
                                                                                            : 0;
  if (refusalCode) return refusalReply(replies, refusalCode);
  game.playerFacts.at("today").set("shelves", changesToday + 1);
  Value& reply = replies.at("ACTIVE_HAPPY_PURCHASE_UPDATE_SHELF_ACKC");
  // The reply's purchaseShelf is at first the full list of items. It is read to choose the twelve
  // before the merge puts them in its place.
  reply.merge({{"updateShelfCount", changesToday + 1},
               {"purchaseShelf", shelfItemsAfter(changesToday + 1, reply["purchaseShelf"])}});
  return replies;
}

Value showShelves(GameServer& game, const Value&, Value replies) {
  // The full list of items is in the file of the change request, so both handlers choose from the
  // same list and agree on what is shown after a given number of changes.
  const Value shelfReplies = game.repliesFromFile("active_happy_purchase_update_shelf"),
              &items = shelfReplies["ACTIVE_HAPPY_PURCHASE_UPDATE_SHELF_ACKC"]["purchaseShelf"];
  // Before the first change of the day the reply keeps the shelf from its own file.
  if (const int64_t changesToday = game.playerFacts["today"]["shelves"].toInt())
    replies.at("ACTIVE_HAPPY_PURCHASE_ACKC")
        .set("purchaseShelf", shelfItemsAfter(changesToday, items));
  return replies;
}

}  // namespace

std::string idAndCountText(const Value& id, const Value& count) {
  return id.toText() + "," + count.toText();
}

void subtractAmount(GameServer& game, const std::string& itemOrCounter, int64_t amount) {
  // An id of 0 means that the text names no item, and the amount is then taken from the fact of
  // that name.
  if (const int id = idOf(itemOrCounter))
    game.inventories[game.playerId()][id] -= amount;
  else
    game.playerFacts.set(itemOrCounter, game.playerFacts[itemOrCounter].toInt() - amount);
}

Value repliesWithPrizes(const GameServer& game, const std::string& request, const Value& prizes) {
  Value replies = game.repliesFromFile(request);
  Value& reply = replies.at(replies.fields().front().name);
  // Only the first pair found is filled, so the order matters. A reply with both awardGrowId and
  // growId gets the prizes in awardGrowId, and its growId stays free for other uses, such as the
  // currency left in openAwardPlate().
  for (const auto& [idsField, countsField] : {std::pair("awardItemIds", "awardItemNums"),
                                              {"awardGrowId", "awardGrowValue"},
                                              {"growId", "growValue"}})
    if (reply.has(idsField)) {
      reply.merge({{idsField, prizes["growId"]}, {countsField, prizes["growValue"]}});
      break;
    }
  return replies;
}

// Takes the names from the first reply and that reply's first field, so the error code must be the
// first field in the answer file. The other fields are dropped.
Value refusalReply(const Value& replies, int refusalCode) {
  const Field& reply = replies.fields().front();
  return {{reply.name, {{reply.value.fields().front().name, refusalCode}}}};
}

// The price must not be negative, because subtracting it would add to the inventory. tryTrade()
// checks this before it calls here.
bool tryPay(GameServer& game, const Value& currency, int64_t price) {
  int64_t& ownedAmount = game.inventories[game.playerId()][int(currency.toInt())];
  if (ownedAmount < price) return false;
  ownedAmount -= price;
  return true;
}

bool tryTrade(GameServer& game, const Value& currency, int64_t price, const std::string& itemsText,
              Value& replies, const Value& refusalFields) {
  Value& reply = replies.at(replies.fields().front().name);
  // The payment is tried last, so missing goods or a price of zero or less are refused before
  // anything is taken.
  if (itemsText.empty() || price <= 0 || !tryPay(game, currency, price)) {
    reply.merge(refusalFields);
    return false;
  }
  give(game.inventories[game.playerId()], itemsText, &reply);
  return true;
}

Value give(Inventory& inventory, const std::string& itemsText, Value* message) {
  Value newTotals = Value::list();
  for (const std::string& item : split(itemsText, ";")) {
    const auto idAndAmount = split(item, ",");
    const int id = int(toNumber(idAndAmount[0])), amount = int(toNumber(idAndAmount.back()));
    addItem(inventory, id, amount);
    if (message) addToMessage(*message, id, amount);
    // The count is read after the item was added, so it is the new total, while the message gets
    // the amount added. An id that occurs twice has two entries here but one in the message.
    newTotals.push({{"growId", id}, {"value", inventory[id]}});
  }
  return newTotals;
}

void giveItemsOfRecord(Inventory& inventory, const Value& record, Value& message, int64_t times) {
  // Each item is given separately with the same message, which adds up repeated ids. A value of 20
  // with times 3 gives 60.
  for (const Value& item : itemsOf(record))
    give(inventory, idAndCountText(item["growId"], times * item["value"].toInt()), &message);
}

void countUp(Value& playerFacts, const char* counterName, const Value& id, int64_t amount) {
  Value& count = playerFacts.at(counterName).at(id.toText());
  count = count.toInt() + amount;
}

void addHandlers(GameServer& game,
                 std::initializer_list<std::pair<const char*, HandlerFunction>> handlers) {
  for (const auto& [name, handler] : handlers)
    game.handlers[name] =
        game.withInventoryUpdate([&game, handler = handler](const Value& request, Value replies) {
          return handler(game, request, std::move(replies));
        });
}

void addTradeHandlers(GameServer& game) {
  addHandlers(game, {{"game_shop_buy", buyGoods},
                     {"vip_shop_diamond_buy", buyVipPack},
                     {"modify_nick", changeName},
                     {"active_happy_purchase", showShelves},
                     {"active_happy_purchase_update_shelf", changeShelves},
                     {"sailing_lottery_award", turnSailingWheel},
                     {"sailing_exchange_award", buySailingOffer},
                     {"limit_time_buy_award_plate_open", openAwardPlate}});
  // The game opens this shop by itself once a day. The items in the reply are totals, which
  // addHandlers() would count as won.
  game.handlers["limit_time_buy_info"] = [&game](const Value&, Value replies) {
    game.playerFacts.at("today").set("limitShopSeen", true);
    return replies;
  };
}
