#include "peer/Shop.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/public/script/utils/Items.h"
#include "peer/GameServer.h"
#include "peer/PeerTables.h"
#include "peer/Trades.h"

namespace {

// The VIP level for the total amount that a player has paid.
int64_t vipLevelFor(int64_t credits, int64_t level) {
  for (const Value& row : lobbyTable("GameVip"))
    if (row["levelUp"].toInt() <= credits) level = std::max(level, row["level"].toInt());
  return level;
}

// The first purchase of some goods gives twice as much.
bool isDoubled(const GameServer& game, const Value& shopId) {
  const Value offers = game.repliesFromFile("active_shop_info")["ACTIVE_SHOP_INFO_ACKC"];
  return offers["firstChargeDouble"].contains(shopId) && !game.facts["bought"].has(shopId.toText());
}

// The content of a daily pack. The first one of a day contains more. All have an additional gift.
std::string packOfDay(const GameServer& game, int shopId) {
  const Value packs = game.repliesFromFile("charge_day_gift_info")["CHARGE_DAY_GIFT_INFO_ACKC"];
  std::string goods;
  for (const Value& pack : packs["dayGift"]) {
    if (pack["shopId"] != shopId) continue;
    const bool isFirst = pack["todayBuyCount"] == 0;
    for (const Value& items : {isFirst ? itemsOf(pack["firstGrowIds"], pack["firstVaules"])
                                       : itemsOf(pack["againGrowIds"], pack["againVaules"]),
                               itemsOf(pack["sendGrowIds"], pack["sendVaules"])})
      for (const Value& item : items)
        goods += (goods.empty() ? "" : ";") + itemText(item["growId"], item["value"]);
  }
  return goods;
}

// Adds a payment to the sums that activities show, all in yuan: of all payments, of today and of
// each day. Some activities also ask for the largest payment of today, for all different ones, and
// for the number of days on which the player has paid a certain sum.
void countPayment(Value& facts, int64_t yuan) {
  Value& today = facts.at("today");
  const int64_t before = today["charged"].toInt(), sum = before + yuan;
  today.set("charged", sum);
  today.set("largestPayment", std::max(today["largestPayment"].toInt(), yuan));
  facts.set("charged", facts["charged"].toInt() + yuan);
  if (!facts["payments"].contains(yuan)) facts.at("payments").push(yuan);
  Value& days = facts.at("chargedDays");
  if (before > 0) days.eraseAt(days.size() - 1);
  days.push(sum);
  for (const int goal : {6, 30, 98, 198})
    if (before < goal && sum >= goal) countUp(facts, "daysWith", goal);
}

}  // namespace

Value deliverGoods(GameServer& game, int64_t player, int shopId) {
  Value goods = shopGoods(shopId);
  if (goods.isNull()) goods = {{"price", 600}, {"prop", "100001,60000"}};
  if (const std::string pack = packOfDay(game, shopId); !pack.empty()) goods.set("prop", pack);
  const int price = int(goods["price"].toInt());
  // The content of a shopping cart was sent with the request for its price.
  const Value cart = game.facts["cart"];
  std::string won = cart ? cart["propId1"].toText() + "," + cart["cnt1"].toText() + ";" +
                               cart["propId2"].toText() + "," + cart["cnt2"].toText()
                         : goods["prop"].toText();
  if (goods.has("other")) won += ";" + goods["other"].toText();
  if (isDoubled(game, shopId)) won += ";" + goods["prop"].toText();
  const std::string credits =
      textf("%d,%d;%d,%d", idOf("CHARGE"), price, idOf("VIP_CREDITS"), price / 100);
  const std::string name = std::to_string(shopId);
  countUp(game.facts, "bought", name);
  countUp(game.facts.at("today"), "bought", name);
  game.facts.at("boughtAt").set(name, wallMillis() / 1000);
  countPayment(game.facts, price / 100);

  // Some packs also give points of an activity, which are stored as facts.
  const Value packs = files().readJson(game.folder + "/packs.json"), activityPoints = packs[name];
  for (const Field& points : activityPoints.fields()) {
    Value& fact = game.facts.at(points.name);
    fact = fact.toInt() + points.value.toInt();
  }

  Inventory& inventory = game.inventories[player];
  Value notice{{"shopId", shopId}, {"moneyCent", price}, {"buyCount", 1}};
  Value totals = give(inventory, won, &notice);
  if (game.mood().totals == Mood::Totals::Never) totals = Value::list();
  // The totals of the VIP credits are sent in any mood, since they aren't goods.
  for (const Value& total : give(inventory, credits, &notice)) totals.push(total);
  constexpr std::pair<int, int> kMonthCards[] = {// shop id, days
                                                 {101, 7},
                                                 {102, 30},
                                                 {103, 7},
                                                 {302, 30},
                                                 {3201, 15}};
  for (const auto& [cardShopId, days] : kMonthCards)
    if (shopId == cardShopId) {
      Value& end = game.facts.at("monthCardEnd");
      end = std::max(end.toInt(), wallMillis()) + days * kMillisPerDay;
      notice.set("monthCardEndTime", end);
    }
  Value messages{{"CHARGE_NOTIFY_ACKC", notice},
                 {"PUSH_UPDATE_GROW_ACKC", {{"growList", totals}, {"playerId", player}}}};
  int64_t& level = inventory[idOf("VIP")];
  if (const int64_t reached = vipLevelFor(inventory[idOf("VIP_CREDITS")], level); reached > level)
    messages.set("PUSH_VIP_INFO_ACKC", {{"level", level = reached}});
  constexpr int kGoldWeekCard = 301;
  if (shopId == kGoldWeekCard) {
    game.facts.set("goldWeekCardEndTime", wallMillis() + 7 * kMillisPerDay);
    messages.set("GOLD_WEEK_CARD_END_TIME_PUSH_ACKC",
                 {{"goldWeekCardEndTime", game.facts["goldWeekCardEndTime"]}});
  }
  return game.mood().order(messages);
}

void addShop(GameServer& game) {
  game.handlers["game_shop_search"] = [&game](const Value& request, Value replies) {
    game.facts.set("cart", request["happyPurchase"]);
    const Value goods = shopGoods(request["shopId"]);
    Value& paymentMethods = replies.at("GAME_SHOP_SEARCH_ACKC").at("shops");
    for (size_t i = 0; i < paymentMethods.size() && goods; ++i)
      paymentMethods.at(i).merge({{"name", goods["name"]}, {"price", goods["price"]}});
    return replies;
  };
  game.handlers["active_shop_info"] = [&game](const Value&, Value replies) {
    Value& doubled = replies.at("ACTIVE_SHOP_INFO_ACKC").at("firstChargeDouble");
    Value stillDoubled = Value::list();
    for (const Value& shopId : doubled)
      if (isDoubled(game, shopId)) stillDoubled.push(shopId);
    doubled = stillDoubled;
    return replies;
  };
  game.handlers["charge_order_sigin"] = [&game](const Value& request, Value replies) {
    replies.merge(deliverGoods(game, game.player(), int(request["shopId"].toInt())));
    return replies;
  };
}
