/*
 * Takes coupons or conches from the player and hands out what the chosen offer lists. Both
 * exchanges find the offer's index in parallel lists of the shop's reply, check all reasons for a
 * refusal, and only then change the inventory and the facts. Stock and daily counts are kept in
 * playerFacts, as is the coupon history that a third handler returns. Items bought with coupons go
 * through addMail, while conches change the inventory directly.
 */
#include "peer/lobby/Mall.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "peer/lobby/Rewards.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"
#include "peer/server/PeerTables.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

// Exchanges coupons. Real goods are only recorded in the history; other items are sent in a mail.
Value exchangeCoupons(GameServer& game, const Value& request, Value replies) {
  // Two requests share this handler, and their replies have different names, so the reply is taken
  // by position.
  Value& reply = replies.at(replies.fields().front().name);
  const Value shop = game.repliesFromFile("coupon_shop_info")["COUPON_SHOP_INFO_ACKC"];
  const int64_t offerId = request["exchangeId"].toInt();
  size_t offerIndex = 0;
  // The index found here is valid for the shop's other lists too. If the id is unknown, it ends up
  // equal to the size, which the first check below turns into code 1.
  while (offerIndex < shop["exchangeIds"].size() && shop["exchangeIds"][offerIndex] != offerId)
    ++offerIndex;
  const auto offerValue = [&](const char* field) { return shop[field][offerIndex].toInt(); };
  const bool isRealGoods = replies.has("COUPON_EXCHANGE_GOODS_ACKC");
  const int64_t count = isRealGoods ? 1 : request["exchangeNum"].toInt(),
                price = offerValue("consume") * count,
                dailyLimit = offerValue("dailyExchangeCountLimit");
  // A reference, so that the subtraction below changes the inventory itself.
  int64_t& ownedAmount = game.inventories[game.playerId()][int(offerValue("consumeType"))];
  // The first reason that applies decides the code, so the order matters: unknown offer, too few
  // coupons, too little stock, daily limit. A negative daily limit means none.
  const int refusalCode = offerIndex == shop["exchangeIds"].size() ? 1
                          : ownedAmount < price                    ? 3
                          : offerValue("remain") < count           ? 4
                          : dailyLimit >= 0 && offerValue("dailyAlreadyExchangeCount") >= dailyLimit
                              ? 6
                              : 0;
  reply.set("result", refusalCode);
  if (isRealGoods && offerValue("consumeType") == idOf("RED_PACKET")) reply.set("couponType", 2);
  if (refusalCode) return replies;
  ownedAmount -= price;
  const Value award = parseAwardItems(shop["award"][offerIndex].toText())[0];
  const std::string offerKey = std::to_string(offerId);
  // The new stock and daily count are stored first and then read back, so the reply shows what was
  // saved.
  game.playerFacts.at("stock").set(offerKey, offerValue("remain") - count);
  game.playerFacts.at("today").at("taken").set(offerKey,
                                               offerValue("dailyAlreadyExchangeCount") + count);
  reply.set("remain", game.playerFacts["stock"][offerKey]);
  reply.set("dailyAlreadyExchangeCount", game.playerFacts["today"]["taken"][offerKey]);
  game.playerFacts.at("exchanged")
      .push({{"exchangeId", offerId},
             {"exchangeInfo", shop["name"][offerIndex]},
             {"exchangeTime", VQTimeUtil::formatDateTimeStringNoSec(wallMillis() / 1000)},
             {"consumeType", offerValue("consumeType")},
             {"state", isRealGoods ? 0 : 1},
             {"itemId", award["growId"]}});
  // An award of 2 items exchanged 3 times puts 6 into the mail. They reach the inventory when
  // handleMailOperation in Rewards.cpp claims the mail's reward.
  if (!isRealGoods)
    replies.set(
        "NEW_MAIL_INFO_ACKC",
        addMail(game, "兑换奖励", idAndCountText(award["growId"], award["value"].toInt() * count)));
  return replies;
}

// Exchanges conches for warheads. The VIP level limits the exchanges per day. Tokens add some.
Value exchangeConches(GameServer& game, const Value& request) {
  const auto refuse = [](int result) {
    return Value{{"CONCH_EXCHANGE_TORPEDO_ACKC", {{"result", result}}}};
  };
  const Value zoneInfo = game.repliesFromFile("fish_conch_zone_info")["FISH_CONCH_ZONE_INFO_ACKC"];
  size_t offerIndex = 0;
  while (offerIndex < zoneInfo["exchangeId"].size() &&
         zoneInfo["exchangeId"][offerIndex] != request["exchangeId"])
    ++offerIndex;
  const int64_t count = request["num"].toInt(),
                remainingExchanges = zoneInfo["exchangeCount"][offerIndex].toInt();
  // A count below 1 must stop here: -2 would make the price negative and so add conches.
  if (offerIndex == zoneInfo["exchangeId"].size() || count < 1) return refuse(3);

  Inventory& inventory = game.inventories[game.playerId()];
  int64_t &conches = inventory[idOf("KVOR_CONCH_ID")],
          &exchangesToday = inventory[idOf("CONCH_TIMES_ID")],
          &addedExchanges = inventory[idOf("CONCH_TIMES_ADD_ID")],
          &tokens = inventory[idOf("CONCH_TIMES_STONE_ID")];
  const Value vipRow = lobbyRow("GameVip", "level", inventory[idOf("VIP")]);
  // Tokens cover what the day's allowance doesn't. With 10 from the VIP level, 2 added and 9 used,
  // 3 are left, so 5 exchanges need 2 tokens. The inner maximum keeps a negative rest from raising
  // the need above the count.
  const int64_t exchangesWithoutTokens =
                    addedExchanges - exchangesToday + vipRow["conthTorpedoCount"].toInt(),
                price = count * zoneInfo["torpedoConch"][offerIndex].toInt(),
                neededTokens =
                    std::max<int64_t>(count - std::max<int64_t>(exchangesWithoutTokens, 0), 0);
  if (conches < price) return refuse(1);
  // Tokens can add at most maxUseStone exchanges. A negative remaining count means that the offer
  // has no stock limit.
  if (neededTokens > tokens || addedExchanges + neededTokens > zoneInfo["maxUseStone"].toInt() ||
      (remainingExchanges >= 0 && remainingExchanges < count))
    return refuse(2);

  const Value prizeId = zoneInfo["propId"][offerIndex];
  const int64_t wonAmount = count * zoneInfo["propValue"][offerIndex].toInt();
  // Nothing has been changed up to here, so a refusal costs nothing. In the example above, 4 are
  // now added and 14 used, which leaves 4 - 14 + 10 = 0 without further tokens.
  conches -= price;
  exchangesToday += count;
  addedExchanges += neededTokens;
  tokens -= neededTokens;
  inventory[int(prizeId.toInt())] += wonAmount;
  // A negative count is kept as it is, or an unlimited offer would count down.
  const int64_t newRemainingExchanges =
      remainingExchanges < 0 ? remainingExchanges : remainingExchanges - count;
  game.playerFacts.at("today")
      .at("conchLeft")
      .set(request["exchangeId"].toText(), newRemainingExchanges);
  Value reply{{"result", 0},
              {"propId", prizeId},
              {"propValue", wonAmount},
              {"exchangeId", request["exchangeId"]},
              {"exchangeCount", newRemainingExchanges}};
  // Sends the new totals, not the differences, so this has to come after all changes. The two
  // lists are parallel.
  for (const int id : {idOf("KVOR_CONCH_ID"), idOf("CONCH_TIMES_ID"), idOf("CONCH_TIMES_ADD_ID"),
                       idOf("CONCH_TIMES_STONE_ID"), int(prizeId.toInt())}) {
    reply.at("growIds").push(id);
    reply.at("growValues").push(inventory[id]);
  }
  return {{"CONCH_EXCHANGE_TORPEDO_ACKC", reply}};
}

}  // namespace

void addMallHandlers(GameServer& game) {
  addHandlers(game,
              {{"coupon_exchange", exchangeCoupons}, {"coupon_exchange_goods", exchangeCoupons}});
  game.handlers["coupon_exchange_history"] = [&game](const Value&, Value replies) {
    for (const Value& record : game.playerFacts["exchanged"])
      replies.at("COUPON_EXCHANGE_HISTORY_ACKC").at("couponHistory").push(record);
    return replies;
  };
  // Ignores the reply from the file, since exchangeConches builds a complete one for success and
  // refusal alike.
  game.handlers["conch_exchange_torpedo"] = [&game](const Value& request, const Value&) {
    return exchangeConches(game, request);
  };
}
