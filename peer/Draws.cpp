#include "peer/Draws.h"

#include <algorithm>

#include "module/public/script/utils/Items.h"
#include "peer/GameServer.h"
#include "peer/Trades.h"

namespace {

struct Draw {
  // The request, and its field with the number of draws. 0 and -1 mean as many as he can pay for.
  const char *request, *times;
  // What he pays with: its field or item in the reply, and the item or fact that stores it.
  const char *left, *paid;
  int price, tooFew;  // per draw; the code of the refusal if he has too few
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
  const Value answer = game.repliesFromFile(request), &reply = answer.fields().front().value,
              prizes = wonItems(reply);
  const int64_t first = game.facts["drawn"][request].toInt();
  game.facts.at("drawn").set(request, first + times);
  Value won, numbers = Value::record();
  for (int64_t draw = first; draw < first + times; ++draw) {
    const Value& prize = prizes[draw % int64_t(prizes.size())];
    give(game.inventories[game.player()], itemText(prize["growId"], prize["value"]), &won);
    for (const char* list : {"lotteryId", "lotteryIds", "itemIds", "lotteryBigAwardCounts"})
      if (reply.has(list)) numbers.at(list).push(reply[list][draw % int64_t(prizes.size())]);
  }
  Value replies = repliesWithPrizes(game, request, won);
  replies.at(replies.fields().front().name).merge(numbers);
  return replies;
}

Value drawFor(GameServer& game, const Draw& draw, const Value& request, const Value& replies) {
  const Value& reply = replies.fields().front().value;
  const int64_t owned = reply.has(draw.left) ? reply[draw.left].toInt()
                                             : countOf(itemsOf(reply), idOf(draw.left)),
                requested = request[draw.times].toInt(),
                times = requested > 0 ? requested : owned / draw.price, cost = times * draw.price;
  if (times == 0 || cost > owned) return refused(replies, draw.tooFew);
  spend(game, draw.paid, cost);
  return nextPrizes(game, draw.request, times);
}

// Draws for diamonds: ten together are cheaper. After 30 draws the last prize is certain.
constexpr int kCertain = 30;

Value showDiamondDraws(GameServer& game, const Value&, Value replies) {
  const int64_t drawn = game.facts["drawn"]["active_diamond_lottery"].toInt();
  replies.at("ACTIVE_DIAMOND_LOTTERY_INFO_ACKC")
      .set("lotteryBigAwardCount", kCertain - drawn % kCertain);
  return replies;
}

Value drawForDiamonds(GameServer& game, const Value& request, Value replies) {
  constexpr int kTooFew = 1, kWrong = 3;
  const Value known = game.repliesFromFile("active_diamond_lottery_info");
  for (const Value& cost : known["ACTIVE_DIAMOND_LOTTERY_INFO_ACKC"]["costInfo"]) {
    if (cost["lotteryCount"] != request["lotteryCount"]) continue;
    if (!pay(game, cost["costItemId"], cost["costItemNum"].toInt()))
      return refused(replies, kTooFew);
    return nextPrizes(game, "active_diamond_lottery", cost["lotteryCount"].toInt());
  }
  return refused(replies, kWrong);
}

// Each bought card can be used once. It gives its gold, multiplied by the rate of the drawn star.
Value readStars(GameServer& game, const Value& request, Value replies) {
  constexpr int kNoneLeft = 3;
  const Value known = game.repliesFromFile("active_divination_info"),
              info = known["ACTIVE_DIVINATION_INFO_ACKC"];
  Value& reply = replies.at("ACTIVE_DIVINATION_STAR_ACKC");
  const int64_t rate = info["rates"][reply["receiveStarIds"][0].toInt() - 1].toInt();
  for (const Value& card : info["shopInfo"]) {
    const int64_t left = card["residueTimes"].toInt();
    if (card["shopId"] != request["shopId"] || left <= 0) continue;
    spend(game, "stars" + request["shopId"].toText(), 1);
    reply.merge({{"residueTimes", left - 1},
                 {"growValue", Value::list({rate * card["divinationGold"].toInt()})}});
    return replies;
  }
  return refused(replies, kNoneLeft);
}

// Empties the battery. The player gets its gold, multiplied by the drawn rate. VIP players get
// more.
Value pourBattery(GameServer& game, const Value&, Value replies) {
  constexpr int kEmpty = 6;
  const Value known = game.repliesFromFile("active_battery_info"),
              info = known["ACTIVE_BATTERY_INFO_ACKC"];
  const int64_t charge = info["batteryGold"].toInt();
  if (charge <= 0) return refused(replies, kEmpty);
  spend(game, "batteryGold", charge);
  Value& reply = replies.at("ACTIVE_BATTERY_LOTTERY_ACKC");
  const int64_t tenths = reply["lotteryRate"].toInt(), percent = 100 + info["lotteryAdd"].toInt();
  reply.set("growValue", Value::list({charge * tenths * percent / 1000, charge}));
  return replies;
}

// The dragon king has one wheel for each sum that the player has paid. Each can be used once.
int64_t countReadyWheels(const GameServer& game) {
  const Value known = game.repliesFromFile("active_dragon_king_gift");
  return std::ranges::count_if(known["ACTIVE_DRAGON_KING_GIFT_ACKC"]["lotteryInfos"],
                               [](const Value& wheel) { return wheel["state"] == 1; });
}

Value showKingWheels(GameServer& game, const Value&, Value replies) {
  replies.at("ACTIVE_DRAGON_KING_GIFT_ACKC").set("lotteryCount", countReadyWheels(game));
  return replies;
}

Value turnKingWheel(GameServer& game, const Value& request, Value replies) {
  constexpr int kDrawn = 3;  // always the fourth prize
  const Value known = game.repliesFromFile("active_dragon_king_gift"),
              wheel = known["ACTIVE_DRAGON_KING_GIFT_ACKC"]["lotteryInfos"]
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
