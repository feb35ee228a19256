/*
 * Answers requests for daily tasks, small games, leaderboards and listed rewards. A handler that
 * claims or draws something usually reads the player's present state from the replies to the
 * matching info request, checks it, and only then changes the facts and the inventory and
 * completes its reply. Refusals leave before anything is taken or marked. What a player has used
 * or claimed is kept in game.playerFacts, and his goods in game.inventories. Rewards that differ
 * only in names and list fields share one path: a row of kListedRewards leads to findReward, which
 * serves both the check in canClaim and the claim itself. addActivityHandlers connects all this to
 * the request names.
 */
#include "peer/lobby/SmallGames.h"

#include <algorithm>
#include <limits>

#include "engine/core/Clock.h"
#include "module/public/script/utils/Items.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"
#include "peer/server/PeerTables.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

constexpr int kActivityPointsPerTask = 10;  // what each task adds to the activity of the day

// The daily tasks of the lobby or of the fishing game.
Value listDailyTasks(GameServer&, const Value& request, Value replies) {
  // Game id 0 means the lobby, so its reply keeps hallTasks and loses dayTasks. With another id it
  // is the other way round.
  replies.at("TASK_INFO_ACKC").erase(request["gameId"].toInt() == 0 ? "dayTasks" : "hallTasks");
  return replies;
}

// Looks for the id in both lists, so the caller needn't know where the task belongs. The first
// task with this id decides, and an unknown id can't be claimed.
bool canClaimDailyTask(const GameServer& game, const Value& taskId) {
  const Value infoReplies = game.repliesFromFile("task_info");
  for (const char* listField : {"hallTasks", "dayTasks"})
    for (const Value& task : infoReplies["TASK_INFO_ACKC"][listField])
      if (task["taskId"] == taskId)
        return task["isComplete"].toBool() && !task["alreadyGetAward"].toBool();
  return false;
}

// The reward for a daily task.
Value claimDailyTaskReward(GameServer& game, const Value& request, Value replies) {
  if (!canClaimDailyTask(game, request["taskId"]))
    return {{"TASK_RECEIVE_AWARD_ACKC", {{"result", false}, {"msg", "当前没有可领取的奖励"}}}};
  // The two tables name their key columns differently, "id" and "taskId". Only the first item of
  // the reward text is used.
  const Value task = request["gameId"].toInt() == 0
                         ? lobbyRow("hall_tasks", "id", request["taskId"])
                         : lobbyRow("game_task", "taskId", request["taskId"]),
              reward = parseAwardItems(task["reward"].toText())[0];
  Value& today = game.playerFacts.at("today");
  // The claimed mark and the points belong to the facts of today, and are written only after the
  // check above has passed.
  today.at("task").set(request["taskId"].toText(), true);
  today.set("activity", today["activity"].toInt() + kActivityPointsPerTask);
  Value& reply = replies.at("TASK_RECEIVE_AWARD_ACKC");
  reply.set("curActivity", today["activity"]);
  // The reply expects lists even for a single item. This function only names the item there and
  // doesn't touch the inventory itself.
  if (reward)
    reply.merge({{"growId", Value::list({reward["growId"]})},
                 {"growValue", Value::list({reward["value"]})}});
  return replies;
}

// The rewards for all completed tasks of the lobby.
Value claimAllLobbyTaskRewards(GameServer& game, const Value&, Value replies) {
  // The tasks are read once before the loop, so marking one as claimed doesn't disturb the
  // iteration.
  const Value infoReplies = game.repliesFromFile("task_info");
  Value& reply = replies.at("TASK_AKEY_RECEIVE_AWARD_ACKC");
  for (const Value& task : infoReplies["TASK_INFO_ACKC"]["hallTasks"]) {
    // Tasks that are unfinished or already claimed add neither points nor items. With two tasks
    // left to claim, the activity rises by 20.
    if (!task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    Value& today = game.playerFacts.at("today");
    today.at("task").set(task["taskId"].toText(), true);
    today.set("activity", today["activity"].toInt() + kActivityPointsPerTask);
    reply.at("awardTaskIds").push(task["taskId"]);
    giveItemsOfRecord(game.inventories[game.playerId()], task, reply);
  }
  // This is set even if nothing was claimed. The reply then has the unchanged activity, and isn't
  // a refusal.
  reply.set("curActivity", game.playerFacts["today"]["activity"]);
  return replies;
}

// The reward for a condition of an activity, from the list of its conditions.
Value claimConditionReward(GameServer& game, const Value& request, Value replies) {
  // The request gives the id of the condition in its field "order". If no condition has this id,
  // nothing is added and the replies stay as they are.
  const Value infoReplies = game.repliesFromFile("active_condition_seach_main"),
              conditions = infoReplies["ACTIVE_CONDITION_MAIN_ACKC"]["activeConditionInfos"];
  for (const Value& condition : conditions)
    if (condition["id"] == request["order"])
      for (const Value& item : parseAwardItems(condition["award"].toText()))
        addItem(game.inventories[game.playerId()], int(item["growId"].toInt()),
                item["value"].toInt());
  return replies;
}

// Exchanges dragon cards for a reward: with type 2 once by the requested offer, otherwise by all
// offers as often as the player can pay. The offers with the most kinds of cards come first.
Value exchangeDragonCards(GameServer& game, const Value& request, Value replies) {
  constexpr int kRequestedOfferType = 2;
  const bool exchangesAll = request["type"] != kRequestedOfferType;
  Inventory& inventory = game.inventories[game.playerId()];
  Inventory remainingCards;
  Value& reply = replies.at("COLOR_EXCHANGE_ACKC");
  const Value offers = roomTable("color-exchange");
  // Goes from the last offer to the first. The index is tested before it is decreased, so an empty
  // table ends the loop at once, although size_t can't be negative. The order matters, because
  // cards that one offer takes are missing for the next ones.
  for (size_t i = offers.size(); i-- > 0;) {
    const Value& offer = offers[i];
    if (!exchangesAll && offer["typeId"] != request["color"]) continue;
    // The scarcest card limits the number of exchanges. For an offer of 2 red and 1 blue card, a
    // player with 5 red and 3 blue gets min(5 / 2, 3 / 1) = 2 exchanges, and keeps 1 of each. For
    // a single requested offer the limit starts at 1, so it can only fall to 0.
    int64_t times = exchangesAll ? std::numeric_limits<int64_t>::max() : 1;
    for (const Field& card : offer["cards"].fields())
      times = std::min(times, inventory[idOf(std::string(card.name))] / card.value.toInt());
    if (times <= 0) continue;
    for (const Field& card : offer["cards"].fields()) {
      const int id = idOf(std::string(card.name));
      // Takes the cards and notes the new count in one step. If a later offer uses the same card,
      // it overwrites the note, so the reply has the final count.
      remainingCards[id] = inventory[id] -= times * card.value.toInt();
    }
    // The rewards of several offers are appended one after the other, so an item can occur more
    // than once in growIds. Its amount is at the same position in values.
    for (const Field& item : offer["reward"].fields()) {
      reply.at("growIds").push(idOf(std::string(item.name)));
      reply.at("values").push(times * item.value.toInt());
    }
  }
  // An entry is made only when an offer was paid, so an empty map means that the cards weren't
  // enough for any of them.
  if (remainingCards.empty())
    return {{"COLOR_EXCHANGE_ACKC", {{"isSucc", false}, {"msg", "花色数量不足"}}}};
  for (const auto& [id, count] : remainingCards) {
    reply.at("colorId").push(id);
    reply.at("colorNum").push(count);
  }
  return replies;
}

// Throws cannon balls at the monster. Each throw gives a reward. When the monster is defeated, the
// player also gets the reward of its level, and the next monster appears.
Value throwCannonBalls(GameServer& game, const Value& request, Value replies) {
  constexpr int kTooFewBallsCode = 2, kDamagePerBall = 60, kPointsPerBall = 2;
  Value& reply = replies.at("ACTIVE_DRIVE_MONSTER_THROW_CANNON_BALL_ACKC");
  const Value infoReplies = game.repliesFromFile("active_drive_monster_info"),
              levelInfo = infoReplies["ACTIVE_DRIVE_MONSTER_INFO_ACKC"]["passLevelInfo"];
  const int64_t ownedBalls = levelInfo["cannonBall"].toInt(), level = levelInfo["curLevel"].toInt();
  // Levels count from 1, list positions from 0.
  const Value monster = levelInfo["levels"][level - 1];
  // Throw type -1 throws all the balls that the player owns, other types the number set for this
  // monster.
  const int64_t ballsPerThrow = monster["throwBallCount"].toInt(),
                thrownBalls = request["throwType"] == -1 ? ownedBalls : ballsPerThrow;
  // The test for 0 is needed for throwing everything: a player without balls would pass the second
  // comparison, as 0 isn't more than 0.
  if (thrownBalls == 0 || thrownBalls > ownedBalls) return refusalReply(replies, kTooFewBallsCode);
  // The damage of earlier throws counts too. After 100 points of damage, 5 more balls make 100 +
  // 60 * 5 = 400.
  const int64_t totalDamage =
      levelInfo["alreadyHuntMonsterHp"].toInt() + kDamagePerBall * thrownBalls;
  const bool isDefeated = totalDamage >= monster["monsterMaxHp"].toInt(),
             isLastLevel = level == levelInfo["totalLevel"].toInt();
  Value& monsterFacts = game.playerFacts.at("monster");
  Inventory& inventory = game.inventories[game.playerId()];
  inventory[idOf("Active_Shell")] -= thrownBalls;
  Value prizes;
  // The number of throws is rounded up, so an incomplete last throw counts as a whole one: 23
  // balls at 10 per throw are (23 + 9) / 10 = 3 throws. The items are read from the reply itself,
  // so they are collected in a separate value and merged afterwards.
  giveItemsOfRecord(inventory, reply, prizes, (thrownBalls + ballsPerThrow - 1) / ballsPerThrow);
  if (isDefeated) giveItemsOfRecord(inventory, monster, prizes);
  reply.merge(prizes);
  // Damage beyond the monster's last point is lost, as the next one starts with 0. After the last
  // level the level stays, so the same monster comes again. The old score must be read from the
  // reply here, before the merge below replaces it.
  monsterFacts.merge({{"hurt", isDefeated ? 0 : totalDamage},
                      {"level", level + (isDefeated && !isLastLevel ? 1 : 0)},
                      {"score", reply["rankScore"].toInt() + kPointsPerBall * thrownBalls}});
  // Level, score and damage are taken from the facts just stored, so the reply and the next
  // request agree. The curLevel of the reply is therefore already that of the next monster.
  reply.merge({{"rankScore", monsterFacts["score"]},
               {"cannonBall", ownedBalls - thrownBalls},
               {"curLevel", monsterFacts["level"]},
               {"passLevel", isDefeated},
               {"repeatLevel", isDefeated && isLastLevel},
               {"addRankScore", kPointsPerBall * thrownBalls},
               {"hurtMonsterHp", kDamagePerBall * thrownBalls},
               {"alreadyHuntMonsterHp", monsterFacts["hurt"]},
               {"costCannonBall", thrownBalls}});
  return replies;
}

// Gives all rewards of a list that the player has reached and not claimed yet. The fact stores the
// claimed ones.
template <typename IsReached>
Value claimReachedRewards(GameServer& game, const Value& rewards, const char* claimedFact,
                          Value replies, IsReached isReached) {
  // The caller passes the list and the test, and this function does the claiming. The order of
  // steps for each reward is: check, mark as claimed, report, give.
  constexpr int kNothingToClaimCode = 2;
  // The name of the reply is that of the first field, so the function serves several requests
  // without knowing them.
  Value& reply = replies.at(replies.fields().front().name);
  for (const Value& reward : rewards) {
    if (reward["alreadyGetAward"].toBool() || !isReached(reward)) continue;
    game.playerFacts.at(claimedFact).set(reward["id"].toText(), true);
    reply.at("ids").push(reward["id"]);
    giveItemsOfRecord(game.inventories[game.playerId()], reward, reply);
  }
  // The list "ids" comes into being with the first claimed reward, so its absence shows that there
  // was nothing to claim. This presumes that the reply begins without such a field.
  return reply.has("ids") ? replies : refusalReply(replies, kNothingToClaimCode);
}

// Cannon balls for payments.
Value claimCannonBalls(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_drive_monster_info"),
              info = infoReplies["ACTIVE_DRIVE_MONSTER_INFO_ACKC"]["cannonBallGetInfo"];
  // A payment total equal to the needed one is enough. The test refers to the local info, which is
  // fine because it is only called before this function returns.
  return claimReachedRewards(game, info["chargeRebates"], "ballsForPayments", std::move(replies),
                             [&](const Value& reward) {
                               return info["totalCharge"].toInt() >= reward["needCharge"].toInt();
                             });
}

// Rewards for newcomers who stay online. Some can only be claimed from the second day on.
Value claimOnlineRewards(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_novice_online_info"),
              info = infoReplies["ACTIVE_NOVICE_ONLINE_INFO_ACKC"];
  return claimReachedRewards(
      game, info["awardInfo"], "onlineRewards", std::move(replies), [&](const Value& reward) {
        // The online time is needed in any case. The second condition hols for rewards without the
        // mark needSecondDayGet, and for the marked ones as soon as the second day has come.
        return info["totalFishOnlineSecond"].toInt() >= reward["needTotalFishOnlineTime"].toInt() &&
               (info["activeTimeSecondDayAfter"].toBool() || !reward["needSecondDayGet"].toBool());
      });
}

// Draws the stars one after the other. The third starts a lucky time of 30 minutes.
Value drawStarPrize(GameServer& game, const Value& request, Value replies) {
  constexpr int kLuckyStarIndex = 2, kLuckSeconds = 1800;
  const std::string groupId = request["groupId"].toText();
  // Group ids count from 1, so group 1 is at position 0.
  const Value infoReplies = game.repliesFromFile("active_star_plate_info"),
              plate = infoReplies["ACTIVE_STAR_PLATE_INFO_ACKC"]["starPlateGroupInfo"]
                                 [request["groupId"].toInt() - 1];
  // After six draws the stars start again from the first. With 8 earlier draws the index is 8 % 6
  // = 2, which is the third star and starts the lucky time.
  const int64_t previousDrawCount = plate["alreadyLotteryCount"].toInt(),
                starIndex = previousDrawCount % 6;
  const Value& drawnShopId = plate["awardItems"][starIndex]["shopId"];
  Value& reply = replies.at("ACTIVE_STAR_PLATE_LOTTERY_ACKC");
  reply.merge({{"alreadyLotteryCount", previousDrawCount + 1}, {"lotteryShopId", drawnShopId}});
  Value& plateFacts = game.playerFacts.at("star").at(groupId);
  plateFacts.merge({{"used", previousDrawCount + 1}, {"drawn", drawnShopId}});
  if (starIndex == kLuckyStarIndex) {
    // The end is stored in seconds, not milliseconds. The extras of a purchase in Shop.cpp compare
    // luckyPlateExpiredTime with the clock in the same unit.
    plateFacts.set("luck", wallMillis() / 1000 + kLuckSeconds);
    reply.set("luckyPlateExpiredTime", plateFacts["luck"]);
  }
  return replies;
}

// Fires the requested number of shots. Three shots cost 30 fireworks and give 60 points.
Value shootFireworks(GameServer& game, const Value& request, Value replies) {
  constexpr int kFireworksPerShot = 10, kPointsPerShot = 20, kTooFewFireworksCode = 3;
  const int64_t shotCount = request["times"].toInt();
  // Reads the info anew at each call. That is why the values in the reply, which are asked for
  // after both amounts have changed, are the new ones.
  const auto infoValue = [&](const char* field) {
    const Value infoReplies = game.repliesFromFile("active_revelry_night_info");
    return infoReplies["ACTIVE_REVELRY_NIGHT_INFO_ACKC"][field].toInt();
  };
  if (infoValue("hasFireworks") < kFireworksPerShot * shotCount)
    return refusalReply(replies, kTooFewFireworksCode);
  subtractAmount(game, "fireworks", kFireworksPerShot * shotCount);
  subtractAmount(game, "splendour", -kPointsPerShot * shotCount);  // adds points
  replies.at("ACTIVE_REVELRY_NIGHT_FIRE_ACKC")
      .merge({{"hasFireworks", infoValue("hasFireworks")}, {"hasPoint", infoValue("hasPoint")}});
  return replies;
}

// A duel costs the points of its arena, and gives the arena's prizes.
Value fightDuel(GameServer& game, const Value& request, Value replies) {
  constexpr int kTooFewPointsCode = 3;
  // The arena is chosen by a type that counts from 1.
  const Value infoReplies = game.repliesFromFile("active_fight_fish_info"),
              info = infoReplies["ACTIVE_FIGHT_FISH_INFO_ACKC"],
              arena = info["houseInfo"][request["houseType"].toInt() - 1];
  const int64_t price = arena["point"].toInt(), ownedPoints = info["fishPoint"].toInt();
  // Having exactly the price is enough. The player's points are then 0.
  if (ownedPoints < price) return refusalReply(replies, kTooFewPointsCode);
  subtractAmount(game, "duelPoints", price);
  replies.at("ACTIVE_FIGHT_FISH_LOTTERY_ACKC")
      .merge({{"fishPoint", ownedPoints - price},
              {"growId", arena["growId"]},
              {"growValue", arena["growValue"]}});
  return replies;
}

// Exchanges duel points for an item. With the id -1, exchanges all of them for gold.
Value exchangeDuelPoints(GameServer& game, const Value& request, Value replies) {
  constexpr int kAllPointsOfferId = -1, kTooFewPointsCode = 1, kLimitReachedCode = 4;
  const Value infoReplies = game.repliesFromFile("active_fight_fish_info"),
              info = infoReplies["ACTIVE_FIGHT_FISH_INFO_ACKC"];
  const int64_t ownedPoints = info["fishPoint"].toInt(), offerId = request["exchangeId"].toInt();
  // This offer is for exchanging everything, and is replaced below if the player has asked for a
  // certain one. Its cost is at least 1, so a player without points is refused instead of getting
  // 0 gold: 1 > 0. With 50 points the cost is 50, and the gold is 50 times the rate.
  Value offer{{"cost", std::max<int64_t>(ownedPoints, 1)},
              {"growId", Value::list({idOf("GOLD")})},
              {"growValue", Value::list({ownedPoints * info["fishPointExchangeGold"].toInt()})}};
  if (offerId != kAllPointsOfferId) offer = info["exchangeInfo"][offerId - 1];
  const int64_t usedTimes = offer["alreadyExchangeCount"].toInt(), price = offer["cost"].toInt();
  // Missing points are reported before a reached limit, if both apply. The exchange of all points
  // has no limit.
  const int refusalCode = price > ownedPoints ? kTooFewPointsCode
                          : offerId != kAllPointsOfferId && usedTimes >= offer["limitCount"].toInt()
                              ? kLimitReachedCode
                              : 0;
  if (refusalCode) return refusalReply(replies, refusalCode);
  subtractAmount(game, "duelPoints", price);
  // The count is kept per offer, with the offer's id as the key, "-1" for the exchange of all
  // points.
  game.playerFacts.at("duelSwaps").set(std::to_string(offerId), usedTimes + 1);
  replies.at("ACTIVE_FIGHT_FISH_EXCHANGE_ACKC")
      .merge({{"fishPoint", ownedPoints - price},
              {"alreadyExchangeCount", usedTimes + 1},
              {"growId", offer["growId"]},
              {"growValue", offer["growValue"]}});
  return replies;
}

// Gives a share of the gold pool, and always the third prize of the pack.
Value drawPoolPrize(GameServer& game, const Value& request, Value replies) {
  constexpr int kPrizeIndex = 2, kNoDrawsCode = 3;
  const Value infoReplies = game.repliesFromFile("active_privilege_bonus_pool_info"),
              info = infoReplies["ACTIVE_PRIVILEGE_BONUS_POOL_INFO_ACKC"];
  Value pack;
  for (const Value& offer : info["shopInfo"])
    if (offer["shopId"] == request["shopId"]) pack = offer;
  const int64_t remainingDraws = pack["remainLotteryCount"].toInt();
  if (remainingDraws <= 0) return refusalReply(replies, kNoDrawsCode);
  Value& reply = replies.at("ACTIVE_PRIVILEGE_BONUS_POOL_LOTTERY_ACKC");
  // These refer into the reply and the pack instead of copying them, so the share must be read
  // before the reply is changed below.
  const Value &poolShare = reply["privilegeBonusPoolDivide"],
              &itemId = pack["lotteryItemIds"][kPrizeIndex],
              &count = pack["lotteryItemNums"][kPrizeIndex];
  // The pool shrinks by divideGold, while the player gets finalDivideGold. They are separate
  // fields, so don't use one for the other.
  const int64_t remainingPool = info["activityAwardPool"].toInt() - poolShare["divideGold"].toInt();
  Inventory& inventory = game.inventories[game.playerId()];
  addItem(inventory, int(itemId.toInt()), count.toInt());
  addItem(inventory, idOf("GOLD"), poolShare["finalDivideGold"].toInt());
  // Each pack has its own fact for its draws, named after the shop id, such as "poolDraws401" for
  // shop id 401.
  subtractAmount(game, "poolDraws" + request["shopId"].toText(), 1);
  game.playerFacts.set("bonusPool", remainingPool);
  // Adds the draw to a list of earlier prizes, with its time in milliseconds.
  game.playerFacts.at("poolPrizes")
      .push({{"itemId", itemId}, {"itemNum", count}, {"time", wallMillis()}});
  reply.merge({{"remainLotteryCount", remainingDraws - 1},
               {"activityAwardPool", remainingPool},
               {"lotteryId", pack["lotteryIds"][kPrizeIndex]},
               {"lotteryItemId", itemId},
               {"lotteryItemNum", count}});
  return replies;
}

// Each bought pack adds gold to the player's pool. The more packs he has, the higher is the rate
// for the whole pool.
Value fillPlayerPool(GameServer&, const Value&, Value replies) {
  Value& info = replies.at("ACTIVE_PRIVILEGE_CHOOSE_INFO_ACKC");
  const Value& rates = info["rateInfo"];
  // Whoever has more packs than there are rates keeps the last rate. With 5 rates, 3 packs use
  // rates[2], and 7 packs use rates[4].
  const size_t packCount = std::min<size_t>(info["alreadyBuyCount"].toInt(), rates.size());
  // Without packs the rate is 0, which also avoids reading the position before the first one.
  const int64_t percent = packCount > 0 ? rates[packCount - 1]["rate"].toInt() : 0;
  // Replaces the full amount with the player's part, rounded down: 1000 gold at 15 percent become
  // 150. It must therefore be done only once for the same replies, or the rate would apply twice.
  info.set("extraGoldPool", info["extraGoldPool"].toInt() * percent / 100);
  return replies;
}

// Pays what the pool holds beyond the gold already received, so a player can claim again when the
// pool or its rate has grown.
Value claimPlayerPool(GameServer& game, const Value& request, Value replies) {
  constexpr int kNothingToClaimCode = 5;
  // Applies the rate with the same function that completes the info reply, so the claim is based
  // on the amount that the player sees.
  const Value infoReplies = fillPlayerPool(game, request,
                                           game.repliesFromFile("active_privilege_choose_info")),
              info = infoReplies["ACTIVE_PRIVILEGE_CHOOSE_INFO_ACKC"];
  // If the pool is worth 150 and 100 were received before, 50 are paid. If nothing was added since
  // the last claim, the difference is 0 and the claim is refused.
  const int64_t unclaimedGold = info["extraGoldPool"].toInt() - info["receiveGold"].toInt();
  if (unclaimedGold <= 0) return refusalReply(replies, kNothingToClaimCode);
  // Stores the whole amount of the pool, not the part paid now, as a later claim again subtracts a
  // total from a total.
  game.playerFacts.set("ownTaken", info["extraGoldPool"]);
  replies.at("ACTIVE_PRIVILEGE_CHOOSE_AWARD_ACKC").set("growValue", Value::list({unclaimedGold}));
  return replies;
}

// The leaderboard by gold. The others show how often something happened, so their numbers are
// smaller.
Value fillRanks(GameServer&, const Value& request, Value replies) {
  constexpr int kGoldRankType = 1;
  Value& ranks = replies.at("GAME_RANK_SEACH_ACKC").at("ranks");
  std::vector<Value> rows(ranks.begin(), ranks.end());
  // Sorts by falling score. Rows with equal scores keep their order.
  std::ranges::stable_sort(rows, std::greater(),
                           [](const Value& row) { return row["score"].toInt(); });
  for (int64_t rank = 1; Value & row : rows) {
    // The order is already fixed by the original scores, so they can be replaced. For rank type 3,
    // the first gets 200 / (1 + 3) = 50 and the second 200 / (2 + 3) = 40. Negative types count as
    // 0, and since ranks begin with 1, the divisor is never 0.
    if (request["rankType"] != kGoldRankType)
      row.set("score", 200 / (rank + std::max<int64_t>(0, request["rankType"].toInt())));
    row.set("rank", rank++);
  }
  ranks = rows;
  return replies;
}

// The leaderboards of activities and zones. The player has a place only with enough points.
Value dropLowScores(GameServer&, const Value&, Value replies) {
  Value& info = replies.at(replies.fields().front().name);
  // The limit is at least 1, so rows with 0 points are dropped even on leaderboards without a
  // limit of their own.
  const int64_t minScore = std::max<int64_t>(1, info["rankLimit"].toInt());
  for (const char* listField : {"dayRanks", "activityRanks"}) {
    // A list that the reply doesn't have is skipped, so that no empty one is added.
    if (!info.has(listField)) continue;
    Value rankedRows = Value::list();
    for (const Value& row : info[listField])
      if (row[row.has("score") ? "score" : "credits"].toInt() >= minScore) rankedRows.push(row);
    info.set(listField, rankedRows);
  }
  return replies;
}

// The rewards for the conches of the day. One request claims all that the player has reached.
Value fillConchRewards(GameServer& game, const Value&, Value replies) {
  Value& info = replies.at("FISH_CONCH_DAY_INFO_ACKC");
  const int64_t claimedConches = game.playerFacts["today"]["claimedConches"].toInt();
  Value& rewards = info.at("conchDayInfo");
  for (size_t i = 0; i < rewards.size(); ++i) {
    const int64_t neededConches = rewards[i]["conch"].toInt();
    const bool isReached = neededConches <= info["todayConch"].toInt();
    // The states are 0 for not reached, 1 for claimable and 2 for claimed, and being claimed is
    // tested first. With 50 conches today and 20 at the last claim, the rewards for 10, 50 and 100
    // get the states 2, 1 and 0.
    rewards.at(i).set("state", neededConches <= claimedConches ? 2 : int(isReached));
  }
  return replies;
}

// Calculates the states with the same function as the info reply, and collects the rewards with
// state 1. Only the first item of each reward is used.
Value claimConchRewards(GameServer& game, const Value&, Value replies) {
  const Value info = fillConchRewards(
      game, {}, game.repliesFromFile("fish_conch_day_info"))["FISH_CONCH_DAY_INFO_ACKC"];
  Value ids = Value::list(), counts = Value::list();
  for (const Value& reward : info["conchDayInfo"]) {
    if (reward["state"] != 1) continue;
    ids.push(reward["growIds"][0]);
    counts.push(reward["values"][0]);
  }
  if (ids.empty()) return {{"FISH_CONCH_DAY_AWARD_ACKC", {{"result", false}}}};
  // Stores the number of conches at the time of the claim instead of single rewards.
  // fillConchRewards then regards everything up to this number as claimed, so a second request
  // finds nothing.
  game.playerFacts.at("today").merge({{"claimedConches", info["todayConch"]}, {"expert", 1}});
  replies.at("FISH_CONCH_DAY_AWARD_ACKC").merge({{"growIds", ids}, {"values", counts}});
  return replies;
}

// Adds to each pack which of its extras the player has chosen.
Value fillExtraChoices(GameServer& game, const Value&, Value replies) {
  Value& packs = replies.at("ACTIVE_OPTIONAL_GIFT_INFO_ACKC").at("allInfo");
  for (size_t i = 0; i < packs.size(); ++i)
    for (const Value& extra : packs[i]["extras"])
      if (game.playerFacts["extras"].has(extra["id"].toText()))
        packs.at(i).set("choiceId", extra["id"]);
  return replies;
}
// Answers with the whole list of packs instead of the reply from the request's own file, so the
// reply shows the current choice for each pack.
Value chooseExtra(GameServer& game, const Value& request, Value) {
  return fillExtraChoices(game, request, game.repliesFromFile("active_optional_gift_info"));
}

// Rewards for payments on several days. The game expects their states to begin with 2.
Value shiftPaidDayStates(GameServer&, const Value&, Value replies) {
  // Both lists get the same shift, such as 0 to 2 and 1 to 3. canClaim compares the status with 0,
  // so it needs the values from before the shift.
  for (const char* listField : {"awardInfo", "dayAwardInfo"}) {
    Value& rewards = replies.at("ACTIVE_CHARGE_CONTINUE_INFO_ACKC").at(listField);
    for (size_t i = 0; i < rewards.size(); ++i)
      rewards.at(i).set("status", rewards[i]["status"].toInt() + 2);
  }
  return replies;
}

// The sign-in for newcomers. A day that the player has missed can be signed later.
Value markMissedSignIns(GameServer&, const Value&, Value replies) {
  constexpr int kClaimable = 1, kMissed = 3;
  Value& info = replies.at("ACTIVE_NOVICE_SIGN_INFO_ACKC");
  // Only days before the current one are changed. On day 3 these are days 1 and 2, at positions 0
  // and 1, while today's sign-in stays claimable. The new state isn't 0 either, so canClaim still
  // lets the player claim a missed day.
  for (int64_t day = 1; day < info["noviceSignDay"].toInt(); ++day)
    if (Value& signIn = info.at("signInfo").at(day - 1); signIn["state"] == kClaimable)
      signIn.set("state", kMissed);
  return replies;
}

// Requests that claim a reward by its id. The reward is in the lists of the info reply.
struct ListedRewards {
  // The replies to infoRequest contain the rewards and the progress, and claimRequest is the
  // request that gets a handler. Several rows can share an infoRequest.
  const char *infoRequest, *claimRequest;
  std::vector<const char*> listFields;  // by awardType, from 1
  bool isFund = false;  // the player first has to buy the goods with the reward's shop id
};
// The handlers keep references to these rows, so the table must exist as long as they do, and
// can't become a local variable.
const ListedRewards kListedRewards[] = {
    {"active_boss_task_info", "active_boss_task_award", {"taskInfo"}},
    {"active_challenge_task_info", "active_challenge_task_get_award", {"categoryInfo"}},
    {"active_challenge_task_info",
     "active_challenge_task_get_category_all_done_award",
     {"categoryInfo"}},
    {"active_charge_continue_info", "active_charge_continue_award", {"awardInfo", "dayAwardInfo"}},
    {"active_combine_recharge_info",
     "active_combine_recharge_get_award",
     {"combineRechargeInfo", "combineRechargeTotalInfo"}},
    {"active_group_purchase_info", "active_group_purchase_receive_award", {"totalAwardInfo"}},
    {"active_happy_growth_fund", "active_happy_growth_fund_award", {"fundInfos"}, true},
    {"active_hunting_fish_elite", "active_hunting_fish_elite_get_award", {"taskInfos"}},
    {"active_level_fund", "active_level_fund_award", {"fundTaskInfos"}, true},
    {"active_lucky_bag_info", "active_lucky_bag_receive_award", {"totalAwardInfo"}},
    {"active_novice_sign_info", "active_novice_sign_award", {"signInfo"}},
    {"active_novice_task_info", "active_novice_task_award", {"taskInfo"}},
    {"active_official_recharge_info",
     "active_official_recharge_get_award",
     {"", "officialRechargeTotalInfo"}},
    {"active_regress_info", "active_regress_get_charge_award", {"chargeInfo"}},
    {"active_regress_info", "active_regress_sign", {"signInfo"}},
    {"fish_coupon_daily_award_info", "fish_coupon_daily_award_get", {"awardInfo"}}};

// The bonus for all groups of a category of challenges. It needs the last step of each group.
Value challengeBonus(const Value& category) {
  const Value& groups = category["groupInfo"];
  // A group is complete when its progress reaches the goal of its last step, so the steps must be
  // in rising order.
  const int64_t completeGroupCount = std::ranges::count_if(groups, [](const Value& group) {
    const Value& steps = group["taskInfo"];
    return group["curProgress"].toInt() >= steps[steps.size() - 1]["totalProgress"].toInt();
  });
  Value bonus = category["taskAllDoneInfo"];
  // Expresses the bonus in the same fields as an ordinary task, so canClaim needs no special case.
  // With 2 of 3 groups complete, the progress is 2 of 3 and the bonus can't be claimed yet.
  bonus.merge({{"curProgress", completeGroupCount}, {"totalProgress", groups.size()}});
  return bonus;
}

// Uses the same calculation as findReward, so the shown progress of a bonus is also the one that
// decides about its claim.
Value fillChallengeBonuses(GameServer&, const Value&, Value replies) {
  Value& categories = replies.at("ACTIVE_CHALLENGE_TASK_INFO_ACKC").at("categoryInfo");
  for (size_t i = 0; i < categories.size(); ++i)
    categories.at(i).set("taskAllDoneInfo", challengeBonus(categories[i]));
  return replies;
}

// Gets the id from a reward or from a request, whichever of these fields it uses. The order
// matters: a record with both "taskId" and "id" is known by its "taskId".
Value rewardId(const Value& record) {
  for (const char* idField : {"taskId", "id", "dayId", "awardId", "receiveId", "categoryId"})
    if (record.has(idField)) return record[idField];
  return {};
}

// Returns the reward with this id. If it is a step of a group of tasks, adds their progress.
Value findReward(const Value& rewards, const Value& id) {
  for (const Value& reward : rewards) {
    // The id of a whole category stands for its bonus, so the bonus is returned and not the
    // category.
    if (rewardId(reward) == id)
      return reward.has("taskAllDoneInfo") ? challengeBonus(reward) : reward;
    // Searches the inner lists with the same function, so a step is found in a category's groups
    // as well as directly in a group. The first match ends the search.
    for (const char* innerListField : {"groupInfo", "taskInfo"})
      if (Value innerReward = findReward(reward[innerListField], id)) {
        // Steps of a group share the progress that is stored with the group. A step with a
        // progress of its own keeps it.
        if (!innerReward.has("curProgress")) innerReward.set("curProgress", reward["curProgress"]);
        return innerReward;
      }
  }
  return {};
}

// The record with the rewards, and the requested reward.
std::pair<Value, Value> findListedReward(const GameServer& game, const ListedRewards& listedRewards,
                                         const Value& request) {
  const Value infoReplies = game.repliesFromFile(listedRewards.infoRequest),
              info = infoReplies.fields().front().value;
  // The award type chooses the list only if the row has several. It counts from 1, so type 2 means
  // the second list. For a single list the type is ignored.
  const size_t listIndex =
      listedRewards.listFields.size() > 1 ? size_t(request["awardType"].toInt()) - 1 : 0;
  return {info, findReward(info[listedRewards.listFields.at(listIndex)], rewardId(request))};
}

// Whether the player has done what the reward requires.
bool canClaim(const GameServer& game, const ListedRewards& listedRewards, const Value& request) {
  const auto [info, reward] = findListedReward(game, listedRewards, request);
  // A shop id of the reward itself takes precedence over that of the whole activity.
  const Value& shopId = (reward.has("shopId") ? reward : info)["shopId"];
  // deliverGoods counts purchases in this fact under the shop id, so a fund opens with its first
  // purchase.
  if (listedRewards.isFund && !game.playerFacts["bought"].has(shopId.toText())) return false;
  // Where the reward has a state, it alone decides, and the amounts below aren't compared.
  for (const char* stateField : {"state", "status"})
    if (reward.has(stateField)) return reward[stateField] != 0;
  // A reward for a combination needs a payment of each of its prices. One missing price is enough
  // to refuse it.
  for (const Value& price : reward["priceCombine"])
    if (!info["alreadyBuyPrices"].contains(price)) return false;
  if (!reward)  // only the reward for the largest payment of the day isn't in a list
    return info.has("curMaxCharge") && request["awardType"] == 1 &&
           info["curMaxCharge"].toInt() >= info["chargeTaskProgress"].toInt();
  // The goal stays 0 if the reward names none, so a progress of 0 is then enough.
  int64_t goal = 0;
  for (const char* field : {"totalProgress", "buyTimes", "needCharge"})
    if (reward.has(field)) goal = reward[field].toInt();
  // The first progress that exists decides, and the reward's own comes before the sums of the
  // activity. A reward with needCharge 30 and no progress of its own can be claimed when
  // curTotalCharge is 45.
  for (const Value& progress : {reward["curProgress"], info["curTotalCharge"], info["totalCharge"],
                                info["totalBuyShopCount"], info["shopInfo"]["alreadyBuyCount"]})
    if (!progress.isNull()) return progress.toInt() >= goal;
  // Without any progress to compare, the conditions checked above were the only ones.
  return true;
}

// Some rewards are doubled from a certain VIP level on.
Value itemsWithVipBonus(GameServer& game, const Value& reward) {
  // A level of 0 means that the reward is never doubled, whatever the player's VIP level.
  const int64_t neededVipLevel = reward["awardDoubleVip"].toInt();
  const bool isDoubled =
      neededVipLevel > 0 && game.inventories[game.playerId()][idOf("VIP")] >= neededVipLevel;
  // Rewards name their items in one of two pairs of fields, and the result has the same pair for
  // both. Only the counts are doubled, so they still match the ids by position: 5 and 10 become 10
  // and 20.
  const bool hasAwardFields = reward.has("awardGrowId");
  Value counts = Value::list();
  for (const Value& count : reward[hasAwardFields ? "awardGrowValue" : "growValue"])
    counts.push(count.toInt() * (isDoubled ? 2 : 1));
  return {{"growId", reward[hasAwardFields ? "awardGrowId" : "growId"]}, {"growValue", counts}};
}

// Checks nothing itself, since the conditions are in canClaim, which is registered for the same
// request. If the reward isn't found in a list, the replies stay as they are.
Value claimListedReward(GameServer& game, const ListedRewards& listedRewards, const Value& request,
                        Value replies) {
  if (const Value reward = findListedReward(game, listedRewards, request).second)
    replies.at(replies.fields().front().name).merge(itemsWithVipBonus(game, reward));
  return replies;
}

}  // namespace

void addActivityHandlers(GameServer& game) {
  addHandlers(game, {{"task_info", listDailyTasks},
                     {"task_receive_award", claimDailyTaskReward},
                     {"task_akey_receive_award", claimAllLobbyTaskRewards},
                     {"active_condition_get", claimConditionReward},
                     {"color_exchange", exchangeDragonCards},
                     {"game_rank_seach", fillRanks},
                     {"fish_conch_day_info", fillConchRewards},
                     {"fish_conch_day_award", claimConchRewards},
                     {"active_boss_score_rank", dropLowScores},
                     {"active_torpedo_score_rank", dropLowScores},
                     {"active_custom_rank", dropLowScores},
                     {"fish_demon_score_rank_info", dropLowScores},
                     {"fish_dragon_score_rank_info", dropLowScores},
                     {"fish_god_score_rank_info", dropLowScores},
                     {"fish_monkey_score_rank_info", dropLowScores},
                     {"fish_shipmaster_score_rank_info", dropLowScores},
                     {"active_drive_monster_throw_cannon_ball", throwCannonBalls},
                     {"active_drive_monster_get_charge_award", claimCannonBalls},
                     {"active_novice_online_award", claimOnlineRewards},
                     {"active_star_plate_lottery", drawStarPrize},
                     {"active_revelry_night_fire", shootFireworks},
                     {"active_fight_fish_lottery", fightDuel},
                     {"active_fight_fish_exchange", exchangeDuelPoints},
                     {"active_privilege_bonus_pool_lottery", drawPoolPrize},
                     {"active_privilege_choose_info", fillPlayerPool},
                     {"active_privilege_choose_award", claimPlayerPool},
                     {"active_challenge_task_info", fillChallengeBonuses},
                     {"active_charge_continue_info", shiftPaidDayStates},
                     {"active_novice_sign_info", markMissedSignIns},
                     {"active_optional_gift_info", fillExtraChoices},
                     {"active_optional_gift_choice", chooseExtra}});
  // The functions outlive this loop. They may capture the row by reference because the loop
  // variable refers to an element of the constant table. With a copy in the loop they would refer
  // to a destroyed object.
  for (const ListedRewards& listedRewards : kListedRewards) {
    // The condition is registered apart from the handler, so it can be asked without claiming
    // anything.
    game.claimConditions[listedRewards.claimRequest] = [&](const Value& request) {
      return canClaim(game, listedRewards, request);
    };
    // claimListedReward only writes the items to the reply, so the handler is wrapped to work
    // together with the inventory.
    game.handlers[listedRewards.claimRequest] =
        game.withInventoryUpdate([&](const Value& request, Value replies) {
          return claimListedReward(game, listedRewards, request, std::move(replies));
        });
  }
}
