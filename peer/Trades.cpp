/*
 * Sells things for gold, diamonds and other items, and holds the helpers for payments and gifts. A
 * handler gets the replies from its request's file, finds the offer, and calls trade() or pay(),
 * which check the balance and take the price in one step. What was bought is then recorded in the
 * player's facts, so this must come after a successful payment. Prizes are written into the first
 * message of the replies, in two parallel lists of ids and amounts.
 */
#include "peer/Trades.h"

#include "engine/core/Text.h"
#include "module/public/script/utils/Items.h"
#include "peer/GameServer.h"
#include "peer/PeerTables.h"

namespace {

// Keeps one entry per item. If the message lists 5000 of item 100001 and 1000 more are added, the
// entry becomes 6000 and the lists don't grow. The amount has the same index as its id.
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
  // An unknown id gives null. Then the price is 0, and trade() refuses the purchase.
  const Value goods = shopGoods(request["id"]);
  // A row has its price either in `gold` or in `diamond`. The name of the field also decides the
  // currency.
  const bool isForGold = goods.has("gold");
  trade(game, idOf(isForGold ? "GOLD" : "DIAMOND"), goods[isForGold ? "gold" : "diamond"].toInt(),
        goods["prop"].toText(), replies);
  return replies;
}

Value buyVipPack(GameServer& game, const Value& request, Value replies) {
  // Stays null if no row has the requested id. trade() then sees the price 0 and refuses.
  Value pack;
  const Value shop = game.repliesFromFile("vip_shop_info")["VIP_SHOP_INFO_ACKC"];
  for (const Value& row : shop["diamondShopDatas"])
    if (row["id"] == request["id"]) pack = row;
  // The purchase is counted only if it was paid, under "diamondPack" and the id of the pack.
  if (trade(game, idOf("DIAMOND"), pack["costDiamond"].toInt(),
            itemText(pack["growId"][0], pack["growValue"][0]), replies))
    countUp(game.facts, "diamondPack", request["id"]);
  return replies;
}

Value changeName(GameServer& game, const Value& request, Value replies) {
  constexpr int kPrice = 20;
  // A reference, so the subtraction below changes the inventory directly. The balance is checked
  // first, and a refusal changes neither the diamonds nor the name.
  int64_t& diamonds = game.inventories[game.player()][idOf("DIAMOND")];
  if (diamonds < kPrice)
    return Value{{"MODIFY_NICK_ACKC", {{"result", false}, {"msg", "钻石不足"}}}};
  diamonds -= kPrice;
  game.facts.set("name", request["nick"]);
  return replies;
}

// Returns a row from one of the lists of the voyage (sailing), by its number.
Value sailingRow(GameServer& game, const char* list, const Value& number) {
  const Value info = game.repliesFromFile("sailing_info")["SAILING_INFO_ACKC"];
  // The numbers start with 1, so number 3 is the row with index 2.
  return info[list][size_t(number.toInt() - 1)];
}

Value turnSailingWheel(GameServer& game, const Value& request, Value replies) {
  const Value wheel = sailingRow(game, "lotteryInfo", request["group"]);
  const Value& prize = wheel["items"][1];  // always the second prize
  // If the player can't pay, the reply gets the `resultId` 3 in place of the usual refusal text.
  trade(game, wheel["consumeGrowId"][0], wheel["consumeValue"][0].toInt(),
        itemText(prize["growId"][0], prize["value"][0]), replies, {{"resultId", 3}});
  return replies;
}

Value buyFromSailing(GameServer& game, const Value& request, Value replies) {
  const Value offer = sailingRow(game, "exchangeInfo", request["itemId"]);
  // Only a paid exchange raises the counter of this offer.
  if (trade(game, offer["consumeGrowId"][0], offer["consumeValue"][0].toInt(),
            itemText(offer["awardGrowId"][0], offer["awardValue"][0]), replies, {{"resultId", 3}}))
    countUp(game.facts, "sailed", request["itemId"]);
  return replies;
}

// The plate gives its prizes in order. Each costs twice as much as the previous one.
Value openPlate(GameServer& game, const Value&, Value replies) {
  const Value info = game.repliesFromFile("limit_time_buy_info")["LIMIT_TIME_BUY_INFO_ACKC"];
  const Value& prizes = info["awardPlateDatas"];
  // Finds the first prize that wasn't won yet. If all are won, the index equals the size of the
  // list, and there is no prize to give.
  size_t index = 0;
  while (index < prizes.size() && prizes[index]["alreadyLotteryAward"].toBool()) ++index;
  const Value& prize = prizes[index];
  const int crystals = idOf("Crystals_Watch");
  // If this opening costs 10, the next costs 20. After the last prize the cost is -1, and trade()
  // accepts no price below 1.
  const int64_t cost = info["openAwardPlateNeedCost"].toInt(),
                nextCost = index + 1 < prizes.size() ? 2 * cost : -1;
  if (!trade(game, crystals, cost, itemText(prize["itemId"], prize["itemNum"]), replies,
             {{"result", false}, {"msg", "水晶不足"}}))
    return replies;
  // Both facts change only after the payment, so a refused opening neither uses up a prize nor
  // doubles the cost.
  countUp(game.facts, "plate", prize["lotteryId"]);
  game.facts.set("plateCost", nextCost);
  // trade() has put the prize into `growId` and `growValue`. Here the prize moves to fields of its
  // own, and those two get the crystals that are left.
  replies.at("LIMIT_TIME_BUY_AWARD_PLATE_OPEN_ACKC")
      .merge({{"lotteryId", prize["lotteryId"]},
              {"awardGrowId", prize["itemId"]},
              {"awardGrowValue", prize["itemNum"]},
              {"openAwardPlateNeedCost", nextCost},
              {"growId", Value::list({crystals})},
              {"growValue", Value::list({game.inventories[game.player()][crystals]})}});
  return replies;
}

// The content of the four shelves after so many changes. Each shelf shows three items. The items
// in the list are for the four shelves in turn, and each change shows the next twelve.
Value shelvesAfter(int64_t changes, const Value& items) {
  constexpr size_t kShownItems = 4 * 3;
  Value shownItems = Value::list();
  // The position wraps around at the end of the list. With 30 items, two changes start at item 24,
  // so the shelves show 24 to 29 and then 0 to 5. The list must not be empty, since its size is
  // the divisor.
  for (size_t i = 0; i < kShownItems; ++i)
    shownItems.push(items[(size_t(changes) * kShownItems + i) % items.size()]);
  return shownItems;
}

// Shows other items on the shelves. This costs diamonds, and is limited per day.
Value changeShelves(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_happy_purchase"),
              info = infoReplies["ACTIVE_HAPPY_PURCHASE_ACKC"];
  const int64_t changesToday = info["updateShelfCount"].toInt();
  // The limit is tested before the payment, because pay() takes the diamonds at once. A player who
  // has reached the limit therefore loses nothing.
  const int refusal = changesToday >= info["updateShelfLimitCount"].toInt()          ? 3
                      : !pay(game, idOf("DIAMOND"), info["updateShelfCost"].toInt()) ? 1
                                                                                     : 0;
  if (refusal) return refused(replies, refusal);
  game.facts.at("today").set("shelves", changesToday + 1);
  Value& reply = replies.at("ACTIVE_HAPPY_PURCHASE_UPDATE_SHELF_ACKC");
  // In the file, `purchaseShelf` holds the whole stock of items. It is replaced by the twelve that
  // are shown now.
  reply.merge({{"updateShelfCount", changesToday + 1},
               {"purchaseShelf", shelvesAfter(changesToday + 1, reply["purchaseShelf"])}});
  return replies;
}

Value showShelves(GameServer& game, const Value&, Value replies) {
  // The whole stock is only in the file of the other request, so both handlers choose from the
  // same list and show the same shelves.
  const Value updateReplies = game.repliesFromFile("active_happy_purchase_update_shelf"),
              &items = updateReplies["ACTIVE_HAPPY_PURCHASE_UPDATE_SHELF_ACKC"]["purchaseShelf"];
  // Before the first change of the day, the shelves from the file stay.
  if (const int64_t changesToday = game.facts["today"]["shelves"].toInt())
    replies.at("ACTIVE_HAPPY_PURCHASE_ACKC")
        .set("purchaseShelf", shelvesAfter(changesToday, items));
  return replies;
}

// Pays to draw from a star plate again from the start.
Value resetPlate(GameServer& game, const Value& request, Value replies) {
  constexpr int kTooFew = 2;
  // The group numbers start with 1, the list with 0.
  const Value infoReplies = game.repliesFromFile("active_star_plate_info"),
              plate = infoReplies["ACTIVE_STAR_PLATE_INFO_ACKC"]["starPlateGroupInfo"]
                                 [request["groupId"].toInt() - 1];
  // pay() takes nothing if there are too few diamonds, so the plate is reset only after a full
  // payment.
  if (!pay(game, idOf("DIAMOND"), plate["resetDiamondCost"].toInt()))
    return refused(replies, kTooFew);
  game.facts.at("star").at(request["groupId"].toText()).set("used", 0);
  return replies;
}

}  // namespace

// Writes the form that give() splits again. Several items are joined with ";".
std::string itemText(const Value& id, const Value& count) {
  return id.toText() + "," + count.toText();
}

void spend(GameServer& game, const std::string& itemOrFact, int64_t count) {
  // idOf() gives 0 for a name that isn't an item, and the name is then taken as a fact.
  if (const int id = idOf(itemOrFact))
    game.inventories[game.player()][id] -= count;
  else
    game.facts.set(itemOrFact, game.facts[itemOrFact].toInt() - count);
}

Value repliesWithPrizes(const GameServer& game, const std::string& request, const Value& won) {
  Value replies = game.repliesFromFile(request);
  Value& reply = replies.at(replies.fields().front().name);
  // Messages name their item lists differently. The first pair of names that the message has is
  // filled, and the others are left alone.
  for (const auto& [ids, counts] : {std::pair("awardItemIds", "awardItemNums"),
                                    {"awardGrowId", "awardGrowValue"},
                                    {"growId", "growValue"}})
    if (reply.has(ids)) {
      reply.merge({{ids, won["growId"]}, {counts, won["growValue"]}});
      break;
    }
  return replies;
}

// The code goes into the first field of the first message, whatever its name is, and the other
// fields are dropped. With the result 3, {"X": {"code": 0, "ids": []}} becomes {"X": {"code": 3}}.
// So the file must list the code first.
Value refused(const Value& replies, int result) {
  const Field& reply = replies.fields().front();
  return {{reply.name, {{reply.value.fields().front().name, result}}}};
}

bool pay(GameServer& game, const Value& currency, int64_t price) {
  int64_t& owned = game.inventories[game.player()][int(currency.toInt())];
  // A balance equal to the price is enough and leaves 0.
  if (owned < price) return false;
  owned -= price;
  return true;
}

bool trade(GameServer& game, const Value& currency, int64_t price, const std::string& goods,
           Value& replies, const Value& refusal) {
  Value& reply = replies.at(replies.fields().front().name);
  // pay() must come last, since it already takes the price. The tests before it refuse offers that
  // weren't found, whose price reads as 0.
  if (goods.empty() || price <= 0 || !pay(game, currency, price)) {
    // The refusal is merged, so other fields of the message stay, unlike with refused().
    reply.merge(refusal);
    return false;
  }
  give(game.inventories[game.player()], goods, &reply);
  return true;
}

Value shopGoods(const Value& shopId) { return lobbyRow("GameShop", "shopId", shopId); }

Value give(Inventory& inventory, const std::string& items, Value* message) {
  Value counts = Value::list();
  for (const std::string& item : split(items, ";")) {
    const auto parts = split(item, ",");
    const int id = int(toNumber(parts[0])), amount = int(toNumber(parts.back()));
    addItem(inventory, id, amount);
    if (message) addToMessage(*message, id, amount);
    // The message lists what was added, but the result lists what the player owns now. If he had
    // 200 and gets 5000, the message says 5000 and the result 5200.
    counts.push({{"growId", id}, {"value", inventory[id]}});
  }
  return counts;
}

void giveItems(Inventory& inventory, const Value& record, Value& message, int64_t times) {
  for (const Value& item : itemsOf(record))
    give(inventory, itemText(item["growId"], times * item["value"].toInt()), &message);
}

void countUp(Value& facts, const char* fact, const Value& id) {
  // A missing counter reads as 0, so the first call stores 1.
  Value& count = facts.at(fact).at(id.toText());
  count = count.toInt() + 1;
}

void addHandlers(GameServer& game,
                 std::initializer_list<std::pair<const char*, HandlerFunction>> handlers) {
  for (const auto& [name, handler] : handlers)
    game.handlers[name] =
        game.withAccounting([&game, handler = handler](const Value& request, Value replies) {
          return handler(game, request, std::move(replies));
        });
}

void addTrades(GameServer& game) {
  addHandlers(game, {{"game_shop_buy", buyGoods},
                     {"vip_shop_diamond_buy", buyVipPack},
                     {"modify_nick", changeName},
                     {"active_happy_purchase", showShelves},
                     {"active_happy_purchase_update_shelf", changeShelves},
                     {"active_star_plate_diamond_reset", resetPlate},
                     {"sailing_lottery_award", turnSailingWheel},
                     {"sailing_exchange_award", buyFromSailing},
                     {"limit_time_buy_award_plate_open", openPlate}});
}
