#include "peer/Draws.h"

#include <algorithm>

#include "module/public/script/utils/Items.h"
#include "peer/GameServer.h"
#include "peer/Trades.h"

namespace {

struct Draw {
  // The request, and its field with the number of draws. 0 and -1 mean as many as he can pay for.
  const char *request, *countField;
  // What he pays with: its field or item in the reply, and the item or fact that stores it.
  const char *balanceField, *currency;
  int price, tooFewCode;  // per draw; the code of the refusal if he has too few
};
const Draw kDraws[] = {
    {"active_card_lottery_lottery", "times", "cardCount", "drawCards", 1, 3},
    {"active_deep_sea_snatch_lottery", "times", "lotteryCount", "dives", 1, 3},
    {"active_dragon_treasure_lottery", "count", "100310", "100310", 1, 1},
    {"active_draw_lot_lottery", "lotteryCount", "1001630", "1001630", 1, 1},
    {"active_egg_lottery", "times", "lotteryCount", "hammers", 1, 3},
    {"active_flower_sign_turnplate", "times", "curFlowerCoin", "1001974", 10, 3}};

// The reply in the file lists all prizes. Each draw gives the next one.
Value nextPrizes(GameServer& game, const std::string& request, int64_t times) {
  const Value fileReplies = game.repliesFromFile(request),
              &reply = fileReplies.fields().front().value, prizes = wonItems(reply);
  const int64_t firstDraw = game.facts["drawn"][request].toInt();
  game.facts.at("drawn").set(request, firstDraw + times);
  Value won, prizeIds = Value::record();
  for (int64_t draw = firstDraw; draw < firstDraw + times; ++draw) {
    const Value& prize = prizes[draw % int64_t(prizes.size())];
    give(game.inventories[game.player()], itemText(prize["growId"], prize["value"]), &won);
    for (const char* idsField : {"lotteryId", "lotteryIds", "itemIds", "lotteryBigAwardCounts"})
      if (reply.has(idsField))
        prizeIds.at(idsField).push(reply[idsField][draw % int64_t(prizes.size())]);
  }
  Value replies = repliesWithPrizes(game, request, won);
  replies.at(replies.fields().front().name).merge(prizeIds);
  return replies;
}

Value drawFor(GameServer& game, const Draw& draw, const Value& request, const Value& replies) {
  const Value& reply = replies.fields().front().value;
  const int64_t owned = reply.has(draw.balanceField)
                            ? reply[draw.balanceField].toInt()
                            : amountOf(itemsOf(reply), idOf(draw.balanceField)),
                requested = request[draw.countField].toInt(),
                times = requested > 0 ? requested : owned / draw.price, cost = times * draw.price;
  if (times == 0 || cost > owned) return refused(replies, draw.tooFewCode);
  spend(game, draw.currency, cost);
  return nextPrizes(game, draw.request, times);
}

// Draws for diamonds: ten together are cheaper. After 30 draws the last prize is certain.
constexpr int kDrawsPerBigPrize = 30;

Value showDiamondDraws(GameServer& game, const Value&, Value replies) {
  const int64_t drawn = game.facts["drawn"]["active_diamond_lottery"].toInt();
  replies.at("ACTIVE_DIAMOND_LOTTERY_INFO_ACKC")
      .set("lotteryBigAwardCount", kDrawsPerBigPrize - drawn % kDrawsPerBigPrize);
  return replies;
}

Value drawForDiamonds(GameServer& game, const Value& request, Value replies) {
  constexpr int kTooFew = 1, kUnknownOffer = 3;
  const Value infoReplies = game.repliesFromFile("active_diamond_lottery_info");
  for (const Value& offer : infoReplies["ACTIVE_DIAMOND_LOTTERY_INFO_ACKC"]["costInfo"]) {
    if (offer["lotteryCount"] != request["lotteryCount"]) continue;
    if (!pay(game, offer["costItemId"], offer["costItemNum"].toInt()))
      return refused(replies, kTooFew);
    return nextPrizes(game, "active_diamond_lottery", offer["lotteryCount"].toInt());
  }
  return refused(replies, kUnknownOffer);
}

// Each bought card can be used once. It gives its gold, multiplied by the rate of the drawn star.
Value readStars(GameServer& game, const Value& request, Value replies) {
  constexpr int kNoneLeft = 3;
  const Value infoReplies = game.repliesFromFile("active_divination_info"),
              info = infoReplies["ACTIVE_DIVINATION_INFO_ACKC"];
  Value& reply = replies.at("ACTIVE_DIVINATION_STAR_ACKC");
  const int64_t rate = info["rates"][reply["receiveStarIds"][0].toInt() - 1].toInt();
  for (const Value& card : info["shopInfo"]) {
    const int64_t remaining = card["residueTimes"].toInt();
    if (card["shopId"] != request["shopId"] || remaining <= 0) continue;
    spend(game, "stars" + request["shopId"].toText(), 1);
    reply.merge({{"residueTimes", remaining - 1},
                 {"growValue", Value::list({rate * card["divinationGold"].toInt()})}});
    return replies;
  }
  return refused(replies, kNoneLeft);
}

// Empties the battery. The player gets its gold, multiplied by the drawn rate. VIP players get
// more.
Value pourBattery(GameServer& game, const Value&, Value replies) {
  constexpr int kEmpty = 6;
  const Value infoReplies = game.repliesFromFile("active_battery_info"),
              info = infoReplies["ACTIVE_BATTERY_INFO_ACKC"];
  const int64_t storedGold = info["batteryGold"].toInt();
  if (storedGold <= 0) return refused(replies, kEmpty);
  spend(game, "batteryGold", storedGold);
  Value& reply = replies.at("ACTIVE_BATTERY_LOTTERY_ACKC");
  const int64_t tenths = reply["lotteryRate"].toInt(), percent = 100 + info["lotteryAdd"].toInt();
  reply.set("growValue", Value::list({storedGold * tenths * percent / 1000, storedGold}));
  return replies;
}

// The dragon king has one wheel for each sum that the player has paid. Each can be used once.
int64_t countReadyWheels(const GameServer& game) {
  const Value infoReplies = game.repliesFromFile("active_dragon_king_gift");
  return std::ranges::count_if(infoReplies["ACTIVE_DRAGON_KING_GIFT_ACKC"]["lotteryInfos"],
                               [](const Value& wheel) { return wheel["state"] == 1; });
}

Value showKingWheels(GameServer& game, const Value&, Value replies) {
  replies.at("ACTIVE_DRAGON_KING_GIFT_ACKC").set("lotteryCount", countReadyWheels(game));
  return replies;
}

Value turnKingWheel(GameServer& game, const Value& request, Value replies) {
  constexpr int kDrawn = 3;  // always the fourth prize
  const Value infoReplies = game.repliesFromFile("active_dragon_king_gift"),
              wheel = infoReplies["ACTIVE_DRAGON_KING_GIFT_ACKC"]["lotteryInfos"]
                                 [size_t(request["type"].toInt() - 1)];
  Value& reply = replies.at("ACTIVE_DRAGON_KING_GIFT_LOTTERY_ACKC");
  reply.merge(
      {{"lotteryId", wheel["lotteryIds"][kDrawn]}, {"lotteryCount", countReadyWheels(game)}});
  give(game.inventories[game.player()], wheel["awardStrs"][kDrawn].toText(), &reply);
  return replies;
}

}  // namespace

void addDraws(GameServer& game) {
  addHandlers(game, {{"active_diamond_lottery_info", showDiamondDraws},
                     {"active_diamond_lottery", drawForDiamonds},
                     {"active_divination_star", readStars},
                     {"active_dragon_king_gift", showKingWheels},
                     {"active_dragon_king_gift_lottery", turnKingWheel},
                     {"active_battery_lottery", pourBattery}});
  for (const Draw& draw : kDraws)
    game.handlers[draw.request] =
        game.withAccounting([&](const Value& request, const Value& replies) {
          return drawFor(game, draw, request, replies);
        });
}
