#include "peer/Mall.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "peer/GameServer.h"
#include "peer/PeerTables.h"
#include "peer/Rewards.h"
#include "peer/Trades.h"

namespace {

// Exchanges coupons. Real goods are only recorded in the history; other items are sent in a mail.
Value exchangeCoupons(GameServer& game, const Value& request, Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value shop = game.repliesFromFile("coupon_shop_info")["COUPON_SHOP_INFO_ACKC"];
  const int64_t id = request["exchangeId"].toInt();
  size_t index = 0;
  while (index < shop["exchangeIds"].size() && shop["exchangeIds"][index] != id) ++index;
  const auto valueOf = [&](const char* field) { return shop[field][index].toInt(); };
  const bool isShipped = replies.has("COUPON_EXCHANGE_GOODS_ACKC");
  const int64_t count = isShipped ? 1 : request["exchangeNum"].toInt(),
                price = valueOf("consume") * count, limit = valueOf("dailyExchangeCountLimit");
  int64_t& owned = game.inventories[game.player()][int(valueOf("consumeType"))];
  const int refusal = index == shop["exchangeIds"].size()                           ? 1
                      : owned < price                                               ? 3
                      : valueOf("remain") < count                                   ? 4
                      : limit >= 0 && valueOf("dailyAlreadyExchangeCount") >= limit ? 6
                                                                                    : 0;
  reply.set("result", refusal);
  if (isShipped && valueOf("consumeType") == idOf("RED_PACKET")) reply.set("couponType", 2);
  if (refusal) return replies;
  owned -= price;
  const Value award = awardItems(shop["award"][index].toText())[0];
  const std::string name = std::to_string(id);
  game.facts.at("stock").set(name, valueOf("remain") - count);
  game.facts.at("today").at("taken").set(name, valueOf("dailyAlreadyExchangeCount") + count);
  reply.set("remain", game.facts["stock"][name]);
  reply.set("dailyAlreadyExchangeCount", game.facts["today"]["taken"][name]);
  game.facts.at("exchanged")
      .push({{"exchangeId", id},
             {"exchangeInfo", shop["name"][index]},
             {"exchangeTime", VQTimeUtil::formatDateTimeStringNoSec(wallMillis() / 1000)},
             {"consumeType", valueOf("consumeType")},
             {"state", isShipped ? 0 : 1},
             {"itemId", award["growId"]}});
  if (!isShipped)
    replies.set(
        "NEW_MAIL_INFO_ACKC",
        newMail(game, "兑换奖励", itemText(award["growId"], award["value"].toInt() * count)));
  return replies;
}

// Exchanges conches for warheads. The VIP level limits the exchanges per day. Tokens add some.
Value exchangeConches(GameServer& game, const Value& request) {
  const auto refuse = [](int result) {
    return Value{{"CONCH_EXCHANGE_TORPEDO_ACKC", {{"result", result}}}};
  };
  const Value zoneInfo = game.repliesFromFile("fish_conch_zone_info")["FISH_CONCH_ZONE_INFO_ACKC"];
  size_t index = 0;
  while (index < zoneInfo["exchangeId"].size() &&
         zoneInfo["exchangeId"][index] != request["exchangeId"])
    ++index;
  const int64_t count = request["num"].toInt(),
                remaining = zoneInfo["exchangeCount"][index].toInt();
  if (index == zoneInfo["exchangeId"].size() || count < 1) return refuse(3);

  Inventory& inventory = game.inventories[game.player()];
  int64_t &conches = inventory[idOf("KVOR_CONCH_ID")],
          &exchangesToday = inventory[idOf("CONCH_TIMES_ID")],
          &addedExchanges = inventory[idOf("CONCH_TIMES_ADD_ID")],
          &tokens = inventory[idOf("CONCH_TIMES_STONE_ID")];
  const Value vipRow = lobbyRow("GameVip", "level", inventory[idOf("VIP")]);
  const int64_t freeExchanges =
                    addedExchanges - exchangesToday + vipRow["conthTorpedoCount"].toInt(),
                price = count * zoneInfo["torpedoConch"][index].toInt(),
                neededTokens = std::max<int64_t>(count - std::max<int64_t>(freeExchanges, 0), 0);
  if (conches < price) return refuse(1);
  if (neededTokens > tokens || addedExchanges + neededTokens > zoneInfo["maxUseStone"].toInt() ||
      (remaining >= 0 && remaining < count))
    return refuse(2);

  const Value prizeId = zoneInfo["propId"][index];
  const int64_t wonAmount = count * zoneInfo["propValue"][index].toInt();
  conches -= price;
  exchangesToday += count;
  addedExchanges += neededTokens;
  tokens -= neededTokens;
  inventory[int(prizeId.toInt())] += wonAmount;
  const int64_t newRemaining = remaining < 0 ? remaining : remaining - count;
  game.facts.at("conchLeft").set(request["exchangeId"].toText(), newRemaining);
  Value reply{{"result", 0},
              {"propId", prizeId},
              {"propValue", wonAmount},
              {"exchangeId", request["exchangeId"]},
              {"exchangeCount", newRemaining}};
  for (const int id : {idOf("KVOR_CONCH_ID"), idOf("CONCH_TIMES_ID"), idOf("CONCH_TIMES_ADD_ID"),
                       idOf("CONCH_TIMES_STONE_ID"), int(prizeId.toInt())}) {
    reply.at("growIds").push(id);
    reply.at("growValues").push(inventory[id]);
  }
  return {{"CONCH_EXCHANGE_TORPEDO_ACKC", reply}};
}

}  // namespace

void addMall(GameServer& game) {
  addHandlers(game,
              {{"coupon_exchange", exchangeCoupons}, {"coupon_exchange_goods", exchangeCoupons}});
  game.handlers["coupon_exchange_history"] = [&game](const Value&, Value replies) {
    for (const Value& record : game.facts["exchanged"])
      replies.at("COUPON_EXCHANGE_HISTORY_ACKC").at("couponHistory").push(record);
    return replies;
  };
  game.handlers["conch_exchange_torpedo"] = [&game](const Value& request, const Value&) {
    return exchangeConches(game, request);
  };
}
