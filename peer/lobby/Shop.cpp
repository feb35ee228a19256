#include "peer/lobby/Shop.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "module/public/script/utils/Items.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"
#include "peer/server/PeerTables.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

// The VIP level for the total amount that a player has paid, but at least his current level.
int64_t vipLevelFor(int64_t paidYuan, int64_t level) {
  for (const Value& row : lobbyTable("GameVip"))
    if (row["levelUp"].toInt() <= paidYuan) level = std::max(level, row["level"].toInt());
  return level;
}

// The first purchase of some goods gives twice as much.
bool isDoubled(const GameServer& game, const Value& shopId) {
  const Value offers = game.repliesFromFile("active_shop_info")["ACTIVE_SHOP_INFO_ACKC"];
  return offers["firstChargeDouble"].contains(shopId) &&
         !game.playerFacts["bought"].has(shopId.toText());
}

std::string itemsText(const Value& items) {
  std::string text;
  for (const Value& item : items) text += ";" + idAndCountText(item["growId"], item["value"]);
  return text;
}

// What the pages of activities promise in addition to the goods of a pack.
std::string activityExtras(const GameServer& game, int shopId) {
  const auto readInfo = [&game](const char* request) {
    const Value replies = game.repliesFromFile(request);
    return replies.fields().front().value;
  };
  std::string extras;

  // A wheel has multiplied the gold.
  for (const char* request : {"active_parvenu", "active_noob", "active_gem_maze"}) {
    const Value wheel = readInfo(request);
    for (const Value& pack : wheel["shopInfo"])
      if (pack["shopId"] == shopId && wheel["curRate"].toInt() > 1)
        extras += ";" + idAndCountText(idOf("GOLD"), pack["growValue"][0].toInt() *
                                                         (wheel["curRate"].toInt() - 1));
  }

  // The player has chosen one of several extras.
  const Value enjoyGift = readInfo("active_enjoy_gift_info");
  Value packsWithChoice = readInfo("active_optional_gift_info")["allInfo"];
  packsWithChoice.push({{"shopInfo", enjoyGift["customizeShopInfo"]},
                        {"extras", enjoyGift["customizeExtras"]},
                        {"choiceId", enjoyGift["choiceId"]}});
  for (const Value& pack : packsWithChoice)
    for (const Value& extra : pack["extras"])
      if (pack["shopInfo"]["shopId"] == shopId && extra["id"] == pack["choiceId"])
        extras += itemsText(itemsOf(extra));

  // The lucky time of a star plate, and the same pack bought again.
  for (const Value& plate : readInfo("active_star_plate_info")["starPlateGroupInfo"])
    if (plate["lotteryShopId"] == shopId &&
        plate["luckyPlateExpiredTime"].toInt() > wallMillis() / 1000)
      extras += itemsText(itemsOf(plate["luckyGrowId"], plate["luckyGrowValue"]));
  for (const Value& pack : readInfo("active_battery_info")["shopInfo"])
    if (pack["shopId"] == shopId && pack["alreadyBuyCount"].toInt() > 0)
      extras += itemsText(itemsOf(pack["extraGrowId"], pack["extraGrowValue"]));
  return extras;
}

// The content of a daily pack. The first one of a day contains more. All have an additional gift.
std::string dailyPackItems(const GameServer& game, int shopId) {
  const Value packs = game.repliesFromFile("charge_day_gift_info")["CHARGE_DAY_GIFT_INFO_ACKC"];
  std::string packItems;
  for (const Value& pack : packs["dayGift"]) {
    if (pack["shopId"] != shopId) continue;
    const bool isFirstToday = pack["todayBuyCount"] == 0;
    for (const Value& items : {isFirstToday ? itemsOf(pack["firstGrowIds"], pack["firstVaules"])
                                            : itemsOf(pack["againGrowIds"], pack["againVaules"]),
                               itemsOf(pack["sendGrowIds"], pack["sendVaules"])})
      for (const Value& item : items)
        packItems += (packItems.empty() ? "" : ";") + idAndCountText(item["growId"], item["value"]);
  }
  return packItems;
}

// The additional items of a dragon pack for VIP players.
std::string vipItems(const GameServer& game, int shopId, int64_t vipLevel) {
  const Value packs = game.repliesFromFile("sailing_info")["SAILING_INFO_ACKC"];
  std::string items;
  for (const Value& pack : packs["shopInfo"])
    for (const Value& tier : pack["vipInfo"])
      if (pack["shopId"] == shopId && tier["minVip"].toInt() <= vipLevel &&
          vipLevel <= tier["maxVip"].toInt())
        items += itemsText(itemsOf(tier["growId"], tier["growValue"]));
  return items;
}

// Adds a payment to the sums that activities show, all in yuan: of all payments, of today and of
// each day. Some activities also ask for the largest payment of today, for all different ones, and
// for the number of days on which the player has paid a certain sum. Two others give a hammer for
// every 6 yuan and a dive for every 30.
void countPayment(Value& playerFacts, int64_t yuan) {
  Value& today = playerFacts.at("today");
  const int64_t previousSum = today["charged"].toInt(), newSum = previousSum + yuan;
  today.set("charged", newSum);
  today.set("largestPayment", std::max(today["largestPayment"].toInt(), yuan));
  const int64_t previousTotal = playerFacts["charged"].toInt(), newTotal = previousTotal + yuan;
  playerFacts.set("charged", newTotal);
  for (const auto& [drawsFact, price] : {std::pair("hammers", 6), {"dives", 30}})
    playerFacts.set(drawsFact,
                    playerFacts[drawsFact].toInt() + newTotal / price - previousTotal / price);
  if (!playerFacts["payments"].contains(yuan)) playerFacts.at("payments").push(yuan);
  Value& dailySums = playerFacts.at("chargedDays");
  if (previousSum > 0) dailySums.eraseAt(dailySums.size() - 1);
  dailySums.push(newSum);
  for (const int goal : {6, 30, 98, 198})
    if (previousSum < goal && newSum >= goal) countUp(playerFacts, "daysWith", goal);
}

}  // namespace

Value deliverGoods(GameServer& game, int64_t player, int shopId) {
  Value goods = shopGoods(shopId);
  if (goods.isNull()) goods = {{"price", 600}, {"prop", "100001,60000"}};
  if (const std::string packItems = dailyPackItems(game, shopId); !packItems.empty())
    goods.set("prop", packItems);
  const int priceCents = int(goods["price"].toInt());
  // The content of a shopping cart was sent with the request for its price.
  const Value cart = game.playerFacts["cart"];
  std::string soldItems = cart ? cart["propId1"].toText() + "," + cart["cnt1"].toText() + ";" +
                                     cart["propId2"].toText() + "," + cart["cnt2"].toText()
                               : goods["prop"].toText();
  if (goods.has("other")) soldItems += ";" + goods["other"].toText();
  if (isDoubled(game, shopId)) soldItems += ";" + goods["prop"].toText();
  soldItems +=
      vipItems(game, shopId, game.inventories[player][idOf("VIP")]) + activityExtras(game, shopId);
  const std::string paymentCounterItems =
      textf("%d,%d;%d,%d", idOf("CHARGE"), priceCents, idOf("VIP_CREDITS"), priceCents / 100);
  const std::string shopIdText = std::to_string(shopId);
  countUp(game.playerFacts, "bought", shopIdText);
  countUp(game.playerFacts.at("today"), "bought", shopIdText);
  game.playerFacts.at("boughtAt").set(shopIdText, wallMillis() / 1000);
  countPayment(game.playerFacts, priceCents / 100);

  // Some packs also give points of an activity, which are stored as facts.
  const Value packs = files().readJson(game.dataFolder + "/packs.json"),
              activityPoints = packs[shopIdText];
  for (const Field& points : activityPoints.fields()) {
    Value& fact = game.playerFacts.at(points.name);
    fact = fact.toInt() + points.value.toInt();
  }

  Inventory& inventory = game.inventories[player];
  Value notice{{"shopId", shopId}, {"moneyCent", priceCents}, {"buyCount", 1}};
  Value totals = give(inventory, soldItems, &notice);
  if (game.mood().totals == Mood::Totals::Never) totals = Value::list();
  // The totals of the VIP credits are sent in any mood, since they aren't goods.
  for (const Value& total : give(inventory, paymentCounterItems, &notice)) totals.push(total);
  constexpr std::pair<int, int> kCardDays[] = {// shop id, days
                                               {101, 7},
                                               {102, 30},
                                               {103, 7},
                                               {302, 30},
                                               {3201, 15}};
  for (const auto& [cardShopId, days] : kCardDays)
    if (shopId == cardShopId) {
      Value& cardEndsAt = game.playerFacts.at("monthCardEnd");
      cardEndsAt = std::max(cardEndsAt.toInt(), wallMillis()) + days * kMillisPerDay;
      notice.set("monthCardEndTime", cardEndsAt);
    }
  Value messages{{"CHARGE_NOTIFY_ACKC", notice},
                 {"PUSH_UPDATE_GROW_ACKC", {{"growList", totals}, {"playerId", player}}}};
  int64_t& vipLevel = inventory[idOf("VIP")];
  if (const int64_t newLevel = vipLevelFor(inventory[idOf("VIP_CREDITS")], vipLevel);
      newLevel > vipLevel)
    messages.set("PUSH_VIP_INFO_ACKC", {{"level", vipLevel = newLevel}});
  constexpr int kGoldWeekCardShopId = 301;
  if (shopId == kGoldWeekCardShopId) {
    game.playerFacts.set("goldWeekCardEndTime", wallMillis() + 7 * kMillisPerDay);
    messages.set("GOLD_WEEK_CARD_END_TIME_PUSH_ACKC",
                 {{"goldWeekCardEndTime", game.playerFacts["goldWeekCardEndTime"]}});
  }
  return game.mood().arrangeReplies(messages);
}

void addShopHandlers(GameServer& game) {
  game.handlers["game_shop_search"] = [&game](const Value& request, Value replies) {
    game.playerFacts.set("cart", request["happyPurchase"]);
    const Value goods = shopGoods(request["shopId"]);
    Value& paymentMethods = replies.at("GAME_SHOP_SEARCH_ACKC").at("shops");
    for (size_t i = 0; i < paymentMethods.size() && goods; ++i)
      paymentMethods.at(i).merge({{"name", goods["name"]}, {"price", goods["price"]}});
    return replies;
  };
  game.handlers["active_shop_info"] = [&game](const Value&, Value replies) {
    Value& doubledShopIds = replies.at("ACTIVE_SHOP_INFO_ACKC").at("firstChargeDouble");
    Value stillDoubledShopIds = Value::list();
    for (const Value& shopId : doubledShopIds)
      if (isDoubled(game, shopId)) stillDoubledShopIds.push(shopId);
    doubledShopIds = stillDoubledShopIds;
    return replies;
  };
  game.handlers["charge_order_sigin"] = [&game](const Value& request, Value replies) {
    replies.merge(deliverGoods(game, game.playerId(), int(request["shopId"].toInt())));
    return replies;
  };
}
