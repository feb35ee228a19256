#include "peer/lobby/Draws.h"

#include <algorithm>

#include "module/public/script/utils/Items.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

struct Lottery {
  // The request, and its field with the number of draws. 0 and -1 mean as many as the player
  // can pay for.
  const char *request, *countField;
  // What the player pays with: its field or item in the reply, and the item or fact that stores it.
  const char *balanceField, *currency;
  int price, cannotPayCode;  // of one draw; the code if the player can't pay
};
const Lottery kLotteries[] = {
    {"active_card_lottery_lottery", "times", "cardCount", "drawCards", 1, 3},
    {"active_deep_sea_snatch_lottery", "times", "lotteryCount", "dives", 1, 3},
    {"active_dragon_treasure_lottery", "count", "100310", "100310", 1, 1},
    {"active_draw_lot_lottery", "lotteryCount", "1001630", "1001630", 1, 1},
    {"active_egg_lottery", "times", "lotteryCount", "hammers", 1, 3},
    {"active_flower_sign_turnplate", "times", "curFlowerCoin", "1001974", 10, 3}};

// The reply in the file lists all prizes. Each draw gives the next one.
Value giveNextPrizes(GameServer& game, const std::string& request, int64_t drawCount) {
  const Value repliesFromFile = game.repliesFromFile(request),
              &reply = repliesFromFile.fields().front().value, prizes = wonItems(reply);
  const int64_t previousDrawCount = game.playerFacts["drawn"][request].toInt();
  game.playerFacts.at("drawn").set(request, previousDrawCount + drawCount);
  Value wonPrizes, prizeIdsByField = Value::record();
  for (int64_t draw = previousDrawCount; draw < previousDrawCount + drawCount; ++draw) {
    const Value& prize = prizes[draw % int64_t(prizes.size())];
    give(game.inventories[game.playerId()], idAndCountText(prize["growId"], prize["value"]),
         &wonPrizes);
    for (const char* idsField : {"lotteryId", "lotteryIds", "itemIds", "lotteryBigAwardCounts"})
      if (reply.has(idsField))
        prizeIdsByField.at(idsField).push(reply[idsField][draw % int64_t(prizes.size())]);
  }
  Value replies = repliesWithPrizes(game, request, wonPrizes);
  replies.at(replies.fields().front().name).merge(prizeIdsByField);
  return replies;
}

Value drawPrizes(GameServer& game, const Lottery& lottery, const Value& request,
                 const Value& replies) {
  const Value& reply = replies.fields().front().value;
  const int64_t balance = reply.has(lottery.balanceField)
                              ? reply[lottery.balanceField].toInt()
                              : amountOf(itemsOf(reply), idOf(lottery.balanceField)),
                requestedDrawCount = request[lottery.countField].toInt(),
                drawCount = requestedDrawCount > 0 ? requestedDrawCount : balance / lottery.price,
                cost = drawCount * lottery.price;
  if (drawCount == 0 || cost > balance) return refusalReply(replies, lottery.cannotPayCode);
  subtractAmount(game, lottery.currency, cost);
  return giveNextPrizes(game, lottery.request, drawCount);
}

// Draws for diamonds: ten together are cheaper. Each 30th draw wins the big prize.
constexpr int kDrawsPerBigPrize = 30;

Value fillDiamondLotteryInfo(GameServer& game, const Value&, Value replies) {
  const int64_t drawCount = game.playerFacts["drawn"]["active_diamond_lottery"].toInt();
  replies.at("ACTIVE_DIAMOND_LOTTERY_INFO_ACKC")
      .set("lotteryBigAwardCount", kDrawsPerBigPrize - drawCount % kDrawsPerBigPrize);
  return replies;
}

Value drawForDiamonds(GameServer& game, const Value& request, Value replies) {
  constexpr int kCannotPayCode = 1, kUnknownOfferCode = 3;
  const Value infoReplies = game.repliesFromFile("active_diamond_lottery_info");
  for (const Value& offer : infoReplies["ACTIVE_DIAMOND_LOTTERY_INFO_ACKC"]["costInfo"]) {
    if (offer["lotteryCount"] != request["lotteryCount"]) continue;
    if (!tryPay(game, offer["costItemId"], offer["costItemNum"].toInt()))
      return refusalReply(replies, kCannotPayCode);
    return giveNextPrizes(game, "active_diamond_lottery", offer["lotteryCount"].toInt());
  }
  return refusalReply(replies, kUnknownOfferCode);
}

// Each bought card can be used once. It gives its gold, multiplied by the rate of the drawn star.
Value useDivinationCard(GameServer& game, const Value& request, Value replies) {
  constexpr int kNoUsesLeftCode = 3;
  const Value infoReplies = game.repliesFromFile("active_divination_info"),
              info = infoReplies["ACTIVE_DIVINATION_INFO_ACKC"];
  Value& reply = replies.at("ACTIVE_DIVINATION_STAR_ACKC");
  const int64_t multiplier = info["rates"][reply["receiveStarIds"][0].toInt() - 1].toInt();
  for (const Value& card : info["shopInfo"]) {
    const int64_t remainingUses = card["residueTimes"].toInt();
    if (card["shopId"] != request["shopId"] || remainingUses <= 0) continue;
    subtractAmount(game, "stars" + request["shopId"].toText(), 1);
    reply.merge({{"residueTimes", remainingUses - 1},
                 {"growValue", Value::list({multiplier * card["divinationGold"].toInt()})}});
    return replies;
  }
  return refusalReply(replies, kNoUsesLeftCode);
}

// Empties the battery. The player gets its gold, multiplied by the drawn rate. VIP players get
// more.
Value claimBatteryGold(GameServer& game, const Value&, Value replies) {
  constexpr int kEmptyBatteryCode = 6;
  const Value infoReplies = game.repliesFromFile("active_battery_info"),
              info = infoReplies["ACTIVE_BATTERY_INFO_ACKC"];
  const int64_t storedGold = info["batteryGold"].toInt();
  if (storedGold <= 0) return refusalReply(replies, kEmptyBatteryCode);
  subtractAmount(game, "batteryGold", storedGold);
  Value& reply = replies.at("ACTIVE_BATTERY_LOTTERY_ACKC");
  const int64_t multiplierTenths = reply["lotteryRate"].toInt(),
                vipPercent = 100 + info["lotteryAdd"].toInt();
  reply.set("growValue",
            Value::list({storedGold * multiplierTenths * vipPercent / 1000, storedGold}));
  return replies;
}

// The dragon king has one wheel for each sum that the player has paid. Each can be used once.
int64_t countUsableWheels(const GameServer& game) {
  const Value infoReplies = game.repliesFromFile("active_dragon_king_gift");
  return std::ranges::count_if(infoReplies["ACTIVE_DRAGON_KING_GIFT_ACKC"]["lotteryInfos"],
                               [](const Value& wheel) { return wheel["state"] == 1; });
}

Value fillKingWheelInfo(GameServer& game, const Value&, Value replies) {
  replies.at("ACTIVE_DRAGON_KING_GIFT_ACKC").set("lotteryCount", countUsableWheels(game));
  return replies;
}

Value turnKingWheel(GameServer& game, const Value& request, Value replies) {
  constexpr int kPrizeIndex = 3;  // always the fourth prize
  const Value infoReplies = game.repliesFromFile("active_dragon_king_gift"),
              wheel = infoReplies["ACTIVE_DRAGON_KING_GIFT_ACKC"]["lotteryInfos"]
                                 [size_t(request["type"].toInt() - 1)];
  Value& reply = replies.at("ACTIVE_DRAGON_KING_GIFT_LOTTERY_ACKC");
  reply.merge(
      {{"lotteryId", wheel["lotteryIds"][kPrizeIndex]}, {"lotteryCount", countUsableWheels(game)}});
  give(game.inventories[game.playerId()], wheel["awardStrs"][kPrizeIndex].toText(), &reply);
  return replies;
}

// The gifts for a number of draws in the treasury of the dragon.
Value claimDragonGift(GameServer& game, const Value& request, Value replies) {
  constexpr int kNotReachedCode = 1, kAlreadyClaimedCode = 3, kUnknownGiftCode = 4, kClaimed = 2;
  const Value infoReplies = game.repliesFromFile("active_dragon_treasure");
  for (const Value& gift : infoReplies["ACTIVE_DRAGON_TREASURE_ACKC"]["accumulateInfo"]) {
    if (gift["id"] != request["id"]) continue;
    if (gift["state"] == 0) return refusalReply(replies, kNotReachedCode);
    if (gift["state"] == kClaimed) return refusalReply(replies, kAlreadyClaimedCode);
    game.playerFacts.at("dragonGift").set(request["id"].toText(), kClaimed);
    replies.at("ACTIVE_DRAGON_TREASURE_ACCUMULATE_ACKC")
        .merge({{"awardGrowId", gift["awardGrowId"]}, {"awardGrowValue", gift["awardGrowValue"]}});
    return replies;
  }
  return refusalReply(replies, kUnknownGiftCode);
}

}  // namespace

void addDrawHandlers(GameServer& game) {
  addHandlers(game, {{"active_diamond_lottery_info", fillDiamondLotteryInfo},
                     {"active_diamond_lottery", drawForDiamonds},
                     {"active_divination_star", useDivinationCard},
                     {"active_dragon_treasure_accumulate", claimDragonGift},
                     {"active_dragon_king_gift", fillKingWheelInfo},
                     {"active_dragon_king_gift_lottery", turnKingWheel},
                     {"active_battery_lottery", claimBatteryGold}});
  for (const Lottery& lottery : kLotteries)
    game.handlers[lottery.request] =
        game.withInventoryUpdate([&](const Value& request, const Value& replies) {
          return drawPrizes(game, lottery, request, replies);
        });
}
