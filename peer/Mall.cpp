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
Value exchange(GameServer& game, const Value& request, Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value shop = game.repliesFromFile("coupon_shop_info")["COUPON_SHOP_INFO_ACKC"];
  const int64_t id = request["exchangeId"].toInt();
  size_t at = 0;
  while (at < shop["exchangeIds"].size() && shop["exchangeIds"][at] != id) ++at;
  const auto valueOf = [&](const char* field) { return shop[field][at].toInt(); };
  const bool isShipped = replies.has("COUPON_EXCHANGE_GOODS_ACKC");
  const int64_t count = isShipped ? 1 : request["exchangeNum"].toInt(),
                price = valueOf("consume") * count, limit = valueOf("dailyExchangeCountLimit");
  int64_t& owned = game.inventories[game.player()][int(valueOf("consumeType"))];
  const int refusal = at == shop["exchangeIds"].size()                              ? 1
                      : owned < price                                               ? 3
                      : valueOf("remain") < count                                   ? 4
                      : limit >= 0 && valueOf("dailyAlreadyExchangeCount") >= limit ? 6
                                                                                    : 0;
  reply.set("result", refusal);
  if (isShipped && valueOf("consumeType") == idOf("RED_PACKET")) reply.set("couponType", 2);
  if (refusal) return replies;
  owned -= price;
  const Value award = awardItems(shop["award"][at].toText())[0];
  const std::string name = std::to_string(id);
  game.facts.at("stock").set(name, valueOf("remain") - count);
  game.facts.at("today").at("taken").set(name, valueOf("dailyAlreadyExchangeCount") + count);
  reply.set("remain", game.facts["stock"][name]);
  reply.set("dailyAlreadyExchangeCount", game.facts["today"]["taken"][name]);
  game.facts.at("exchanged")
      .push({{"exchangeId", id},
             {"exchangeInfo", shop["name"][at]},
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
  const Value hall = game.repliesFromFile("fish_conch_zone_info")["FISH_CONCH_ZONE_INFO_ACKC"];
  size_t at = 0;
  while (at < hall["exchangeId"].size() && hall["exchangeId"][at] != request["exchangeId"]) ++at;
  const int64_t count = request["num"].toInt(), left = hall["exchangeCount"][at].toInt();
  if (at == hall["exchangeId"].size() || count < 1) return refuse(3);

  Inventory& inventory = game.inventories[game.player()];
  int64_t &conches = inventory[idOf("KVOR_CONCH_ID")], &times = inventory[idOf("CONCH_TIMES_ID")],
          &added = inventory[idOf("CONCH_TIMES_ADD_ID")],
          &tokens = inventory[idOf("CONCH_TIMES_STONE_ID")];
  const Value member = lobbyRow("GameVip", "level", inventory[idOf("VIP")]);
  const int64_t free = added - times + member["conthTorpedoCount"].toInt(),
                price = count * hall["torpedoConch"][at].toInt(),
                used = std::max<int64_t>(count - std::max<int64_t>(free, 0), 0);
  if (conches < price) return refuse(1);
  if (used > tokens || added + used > hall["maxUseStone"].toInt() || (left >= 0 && left < count))
    return refuse(2);

  const Value prize = hall["propId"][at];
  const int64_t won = count * hall["propValue"][at].toInt();
  conches -= price;
  times += count;
  added += used;
  tokens -= used;
  inventory[int(prize.toInt())] += won;
  const int64_t now = left < 0 ? left : left - count;
  game.facts.at("conchLeft").set(request["exchangeId"].toText(), now);
  Value reply{{"result", 0},
              {"propId", prize},
              {"propValue", won},
              {"exchangeId", request["exchangeId"]},
              {"exchangeCount", now}};
  for (const int id : {idOf("KVOR_CONCH_ID"), idOf("CONCH_TIMES_ID"), idOf("CONCH_TIMES_ADD_ID"),
                       idOf("CONCH_TIMES_STONE_ID"), int(prize.toInt())}) {
    reply.at("growIds").push(id);
    reply.at("growValues").push(inventory[id]);
  }
  return {{"CONCH_EXCHANGE_TORPEDO_ACKC", reply}};
}

}  // namespace

void addMall(GameServer& game) {
  addHandlers(game, {{"coupon_exchange", exchange}, {"coupon_exchange_goods", exchange}});
  game.handlers["coupon_exchange_history"] = [&game](const Value&, Value replies) {
    for (const Value& record : game.facts["exchanged"])
      replies.at("COUPON_EXCHANGE_HISTORY_ACKC").at("couponHistory").push(record);
    return replies;
  };
  game.handlers["conch_exchange_torpedo"] = [&game](const Value& request, const Value&) {
    return exchangeConches(game, request);
  };
}
