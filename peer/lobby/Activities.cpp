/*
 * Answers the requests of daily tasks, activities and leaderboards. A typical handler gets the
 * replies from its own file and reads the file of a matching info request, which shows the state
 * of the player. It checks this state, records the change in the player's facts or inventory, and
 * completes the reply. Checks come before changes, so a refused request leaves the player as he
 * was. The facts link the handlers: what a claim or a draw stores decides what later requests may
 * do.
 */
#include "peer/lobby/Activities.h"

#include <algorithm>
#include <limits>

#include "engine/core/Clock.h"
#include "module/public/script/utils/Items.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"
#include "peer/server/PeerTables.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

// The daily tasks of the lobby or of the fishing game.
Value listDailyTasks(GameServer&, const Value& request, Value replies) {
  // The file has the tasks of both places. The game id 0 means the lobby, so the list of the other
  // place is removed.
  replies.at("TASK_INFO_ACKC").erase(request["gameId"].toInt() == 0 ? "dayTasks" : "hallTasks");
  return replies;
}

bool canClaimDailyTask(const GameServer& game, const Value& taskId) {
  const Value infoReplies = game.repliesFromFile("task_info");
  // The task can be in either list, and the first one with this id decides. An unknown id can't be
  // claimed.
  for (const char* listField : {"hallTasks", "dayTasks"})
    for (const Value& task : infoReplies["TASK_INFO_ACKC"][listField])
      if (task["taskId"] == taskId)
        return task["isComplete"].toBool() && !task["alreadyGetAward"].toBool();
  return false;
}

void markTaskClaimed(GameServer& game, const Value& taskId) {
  constexpr int kActivityPointsPerTask = 10, kSignInTaskId = 2;
  Value& today = game.playerFacts.at("today");
  today.at("task").set(taskId.toText(), true);
  // Each claimed task adds 10 points, so three tasks bring 30. Single claims and the claim of all
  // tasks both come through here and count alike.
  today.set("activity", today["activity"].toInt() + kActivityPointsPerTask);
  if (taskId == kSignInTaskId)  // it needs three more sign-ins
    game.playerFacts.at("counts").set("signIn", 0);
}

// The reward for a daily task.
Value claimDailyTaskReward(GameServer& game, const Value& request, Value replies) {
  // Tested before anything is marked, so a second claim of the same task gets no points and no
  // reward.
  if (!canClaimDailyTask(game, request["taskId"]))
    return {{"TASK_RECEIVE_AWARD_ACKC", {{"result", false}, {"msg", "当前没有可领取的奖励"}}}};
  // The two tables name their key differently, `id` and `taskId`. Only the first item of the
  // reward text is used.
  const Value task = request["gameId"].toInt() == 0
                         ? lobbyRow("hall_tasks", "id", request["taskId"])
                         : lobbyRow("game_task", "taskId", request["taskId"]),
              reward = parseAwardItems(task["reward"].toText())[0];
  markTaskClaimed(game, request["taskId"]);
  Value& reply = replies.at("TASK_RECEIVE_AWARD_ACKC");
  // Read after markTaskClaimed(), so the sum already includes the points for this task.
  reply.set("curActivity", game.playerFacts["today"]["activity"]);
  // A task without a reward still brings its points, and the reply then lists no items.
  if (reward)
    reply.merge({{"growId", Value::list({reward["growId"]})},
                 {"growValue", Value::list({reward["value"]})}});
  return replies;
}

// The rewards for all completed tasks of the lobby.
Value claimAllLobbyTaskRewards(GameServer& game, const Value&, Value replies) {
  // Read once before the loop. Marking a task as claimed doesn't change this copy, so the list
  // stays the same while the loop runs.
  const Value infoReplies = game.repliesFromFile("task_info");
  Value& reply = replies.at("TASK_AKEY_RECEIVE_AWARD_ACKC");
  for (const Value& task : infoReplies["TASK_INFO_ACKC"]["hallTasks"]) {
    // Skips tasks that are unfinished or already claimed, so repeating the request gives nothing
    // twice.
    if (!task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    markTaskClaimed(game, task["taskId"]);
    reply.at("awardTaskIds").push(task["taskId"]);
    // Adds the items to the inventory and lists them in the reply, for all claimed tasks together.
    giveItemsOfRecord(game.inventories[game.playerId()], task, reply);
  }
  reply.set("curActivity", game.playerFacts["today"]["activity"]);
  return replies;
}

// The reward for a condition of an activity, from the list of its conditions.
Value claimConditionReward(GameServer& game, const Value& request, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_condition_seach_main"),
              conditions = infoReplies["ACTIVE_CONDITION_MAIN_ACKC"]["activeConditionInfos"];
  // The field `order` holds the id of the condition. An id that isn't in the list adds nothing.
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
  // The cards that were paid, with what is left of them. If it is still empty at the end, no
  // exchange took place.
  Inventory remainingCards;
  Value& reply = replies.at("COLOR_EXCHANGE_ACKC");
  const Value offers = roomTable("color-exchange");
  // Runs from the last offer to the first. The test comes before the decrement, so the unsigned
  // index also works for an empty table.
  for (size_t i = offers.size(); i-- > 0;) {
    const Value& offer = offers[i];
    if (!exchangesAll && offer["typeId"] != request["color"]) continue;
    // The scarcest card sets the limit. For an offer of one card A and two cards B, a player with
    // 5 A and 7 B can pay min(5, 7 / 2) = 3 times and keeps 2 A and 1 B. A single exchange starts
    // with 1, so it stays at 1 or drops to 0. Each offer must name at least one card, with a count
    // above 0.
    int64_t times = exchangesAll ? std::numeric_limits<int64_t>::max() : 1;
    for (const Field& card : offer["cards"].fields())
      times = std::min(times, inventory[idOf(std::string(card.name))] / card.value.toInt());
    if (times <= 0) continue;
    for (const Field& card : offer["cards"].fields()) {
      const int id = idOf(std::string(card.name));
      // Subtracts at once, so the next offer calculates with the cards that are left. If several
      // offers use the same card, the entry ends with the last and lowest count.
      remainingCards[id] = inventory[id] -= times * card.value.toInt();
    }
    // Each offer adds its own entries, so the same item can be listed more than once.
    for (const Field& item : offer["reward"].fields()) {
      reply.at("growIds").push(idOf(std::string(item.name)));
      reply.at("values").push(times * item.value.toInt());
    }
  }
  // Nothing was subtracted in this case, since each offer was skipped before the payment.
  if (remainingCards.empty())
    return {{"COLOR_EXCHANGE_ACKC", {{"isSucc", false}, {"msg", "花色数量不足"}}}};
  // The client gets the new counts of the cards, not the number that was paid.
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
  // Levels start with 1, the list with 0.
  const Value monster = levelInfo["levels"][level - 1];
  // The type -1 throws all balls that the player has. Other types throw the number that the
  // monster asks for.
  const int64_t ballsPerThrow = monster["throwBallCount"].toInt(),
                thrownBalls = request["throwType"] == -1 ? ownedBalls : ballsPerThrow;
  // Without the test for 0, a player without balls could throw "all" of them.
  if (thrownBalls == 0 || thrownBalls > ownedBalls) return refusalReply(replies, kTooFewBallsCode);
  // Includes the damage of earlier throws, so a monster can be defeated over several requests.
  const int64_t totalDamage =
      levelInfo["alreadyHuntMonsterHp"].toInt() + kDamagePerBall * thrownBalls;
  const bool isDefeated = totalDamage >= monster["monsterMaxHp"].toInt(),
             isLastLevel = level == levelInfo["totalLevel"].toInt();
  Value& monsterFacts = game.playerFacts.at("monster");
  Inventory& inventory = game.inventories[game.playerId()];
  inventory[idOf("Active_Shell")] -= thrownBalls;
  // The rewards are collected apart from the reply, because the reply itself is the record from
  // which the reward of a throw is read. Merging them replaces that record with the real amounts.
  Value prizes;
  // The division rounds up, so an incomplete throw counts as a whole one. With 10 balls per throw,
  // 25 balls give (25 + 9) / 10 = 3 rewards.
  giveItemsOfRecord(inventory, reply, prizes, (thrownBalls + ballsPerThrow - 1) / ballsPerThrow);
  if (isDefeated) giveItemsOfRecord(inventory, monster, prizes);
  reply.merge(prizes);
  // Damage beyond the monster's health is lost. With 900 of 1000 done, two balls make 1020, so the
  // next monster starts with 0. After the last level the level stays, and the same monster starts
  // again.
  monsterFacts.merge({{"hurt", isDefeated ? 0 : totalDamage},
                      {"level", level + (isDefeated && !isLastLevel ? 1 : 0)},
                      {"score", reply["rankScore"].toInt() + kPointsPerBall * thrownBalls}});
  // Must follow the update of the facts, from which the new score, level and damage are taken.
  // With a score of 10, five balls give 20.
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
  constexpr int kNothingToClaimCode = 2;
  // The first message is taken whatever its name is, so that different activities can use this
  // function.
  Value& reply = replies.at(replies.fields().front().name);
  for (const Value& reward : rewards) {
    // Rewards that aren't reached yet are skipped and not marked, so they can still be claimed
    // later.
    if (reward["alreadyGetAward"].toBool() || !isReached(reward)) continue;
    // The id is stored under the fact that the caller names, which keeps the claims of different
    // activities apart.
    game.playerFacts.at(claimedFact).set(reward["id"].toText(), true);
    reply.at("ids").push(reward["id"]);
    giveItemsOfRecord(game.inventories[game.playerId()], reward, reply);
  }
  // `ids` exists only if at least one reward was given. The reply in the file must therefore not
  // contain this field.
  return reply.has("ids") ? replies : refusalReply(replies, kNothingToClaimCode);
}

// Cannon balls for payments.
Value claimCannonBalls(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_drive_monster_info"),
              info = infoReplies["ACTIVE_DRIVE_MONSTER_INFO_ACKC"]["cannonBallGetInfo"];
  return claimReachedRewards(game, info["chargeRebates"], "ballsForPayments", std::move(replies),
                             [&](const Value& reward) {
                               // The sum of all payments is compared, so one claim can give
                               // several rewards. With 50 paid and limits of 10, 30 and 100, the
                               // first two are given.
                               return info["totalCharge"].toInt() >= reward["needCharge"].toInt();
                             });
}

// Rewards for newcomers who stay online. Some can only be claimed from the second day on.
Value claimOnlineRewards(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_novice_online_info"),
              info = infoReplies["ACTIVE_NOVICE_ONLINE_INFO_ACKC"];
  return claimReachedRewards(
      game, info["awardInfo"], "onlineRewards", std::move(replies), [&](const Value& reward) {
        // Two conditions must hold: enough seconds online and, for rewards that need the second
        // day, the flag that it has begun.
        return info["totalFishOnlineSecond"].toInt() >= reward["needTotalFishOnlineTime"].toInt() &&
               (info["activeTimeSecondDayAfter"].toBool() || !reward["needSecondDayGet"].toBool());
      });
}

// --- Star plates ---

Value starPlate(const GameServer& game, const Value& groupId) {
  const Value infoReplies = game.repliesFromFile("active_star_plate_info");
  // Groups are numbered from 1. The plate is returned by value, since the replies that it comes
  // from end with this function.
  return infoReplies["ACTIVE_STAR_PLATE_INFO_ACKC"]["starPlateGroupInfo"][groupId.toInt() - 1];
}

void setStarDrawCount(GameServer& game, const Value& groupId, int64_t drawCount) {
  // Drawing and resetting both write the count here, under the facts of the current day.
  game.playerFacts.at("today").at("starDraws").set(groupId.toText(), drawCount);
}

// Draws the stars one after the other. The third starts a lucky time of 30 minutes.
Value drawStarPrize(GameServer& game, const Value& request, Value replies) {
  constexpr int kLuckyStarIndex = 2, kLuckSeconds = 1800;
  const Value plate = starPlate(game, request["groupId"]);
  // The count keeps growing and only the index wraps around after six stars. After 7 draws the
  // next star has the index 1.
  const int64_t previousDrawCount = plate["alreadyLotteryCount"].toInt(),
                starIndex = previousDrawCount % 6;
  const Value& drawnShopId = plate["awardItems"][starIndex]["shopId"];
  Value& reply = replies.at("ACTIVE_STAR_PLATE_LOTTERY_ACKC");
  reply.merge({{"alreadyLotteryCount", previousDrawCount + 1}, {"lotteryShopId", drawnShopId}});
  // Stores the new count, so the next request draws the following star.
  setStarDrawCount(game, request["groupId"], previousDrawCount + 1);
  Value& plateFacts = game.playerFacts.at("star").at(request["groupId"].toText());
  plateFacts.set("drawn", drawnShopId);
  // The index 2 comes up with the draws 3, 9, 15 and so on, so the lucky time can start again in
  // each round.
  if (starIndex == kLuckyStarIndex) {
    // The end is in seconds, while the clock gives milliseconds. At 1,000,000 ms it is 1000 + 1800
    // = 2800.
    plateFacts.set("luck", wallMillis() / 1000 + kLuckSeconds);
    reply.set("luckyPlateExpiredTime", plateFacts["luck"]);
  }
  return replies;
}

// Pays to draw from a plate again from the start.
Value resetStarPlate(GameServer& game, const Value& request, Value replies) {
  constexpr int kTooFewDiamondsCode = 2;
  const Value plate = starPlate(game, request["groupId"]);
  // Either the full price is taken or nothing, so a refusal needs no refund.
  if (!tryPay(game, idOf("DIAMOND"), plate["resetDiamondCost"].toInt()))
    return refusalReply(replies, kTooFewDiamondsCode);
  // With the count 0, the next draw takes the first star again. The last drawn star and the end of
  // the lucky time stay in the facts.
  setStarDrawCount(game, request["groupId"], 0);
  return replies;
}

// The reward for reaching the purchase limit of a plate.
Value claimStarPlateReward(GameServer& game, const Value& request, Value replies) {
  constexpr int kAlreadyClaimedCode = 2, kNotReachedCode = 3;
  const Value plate = starPlate(game, request["groupId"]);
  // Tested first, so a player who has already taken the reward gets that code even though his
  // purchases are still enough.
  if (plate["alreadyGetTotalAward"].toBool()) return refusalReply(replies, kAlreadyClaimedCode);
  if (plate["curBuyProgress"].toInt() < plate["totalBuyProgress"].toInt())
    return refusalReply(replies, kNotReachedCode);
  // Marks the reward of this group as taken. The items in the reply come from the plate, not from
  // the reply's own file.
  game.playerFacts.at("starBox").set(request["groupId"].toText(), true);
  replies.at("ACTIVE_STAR_PLATE_GET_TOTAL_AWARD_ACKC")
      .merge({{"growId", plate["totalGrowId"]}, {"growValue", plate["totalGrowValue"]}});
  return replies;
}

// --- Fireworks, duels and gold pools ---

Value shootFireworks(GameServer& game, const Value& request, Value replies) {
  constexpr int kFireworksPerShot = 10, kPointsPerShot = 20, kTooFewFireworksCode = 3;
  const int64_t shotCount = request["times"].toInt();
  // Reads the file again with each call, so it shows the facts as they are at that moment. That's
  // why the same function serves for the test and for the new values.
  const auto infoValue = [&](const char* field) {
    const Value infoReplies = game.repliesFromFile("active_revelry_night_info");
    return infoReplies["ACTIVE_REVELRY_NIGHT_INFO_ACKC"][field].toInt();
  };
  // With 35 fireworks, three shots are possible. They use 30, leave 5 and bring 60 points.
  if (infoValue("hasFireworks") < kFireworksPerShot * shotCount)
    return refusalReply(replies, kTooFewFireworksCode);
  subtractAmount(game, "fireworks", kFireworksPerShot * shotCount);
  subtractAmount(game, "splendour", -kPointsPerShot * shotCount);  // adds points
  // Must come after both changes, or the reply would show the old numbers.
  replies.at("ACTIVE_REVELRY_NIGHT_FIRE_ACKC")
      .merge({{"hasFireworks", infoValue("hasFireworks")}, {"hasPoint", infoValue("hasPoint")}});
  return replies;
}

// A duel costs the points of its arena, and gives the arena's prizes.
Value fightDuel(GameServer& game, const Value& request, Value replies) {
  constexpr int kTooFewPointsCode = 3;
  // The arenas are numbered from 1, the list from 0.
  const Value infoReplies = game.repliesFromFile("active_fight_fish_info"),
              info = infoReplies["ACTIVE_FIGHT_FISH_INFO_ACKC"],
              arena = info["houseInfo"][request["houseType"].toInt() - 1];
  const int64_t price = arena["point"].toInt(), ownedPoints = info["fishPoint"].toInt();
  // A player who has exactly the price may fight, and has 0 points afterwards.
  if (ownedPoints < price) return refusalReply(replies, kTooFewPointsCode);
  subtractAmount(game, "duelPoints", price);
  // ownedPoints was read before the payment, so the price is subtracted here as well.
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
  // The offer for all points. With 250 points and a rate of 100, it costs 250 and gives 25,000
  // gold. The cost is at least 1, so a player without points is refused for having too few instead
  // of getting an exchange for nothing.
  Value offer{{"cost", std::max<int64_t>(ownedPoints, 1)},
              {"growId", Value::list({idOf("GOLD")})},
              {"growValue", Value::list({ownedPoints * info["fishPointExchangeGold"].toInt()})}};
  // Other ids are positions in the list of offers, counted from 1, and replace the offer from
  // above.
  if (offerId != kAllPointsOfferId) offer = info["exchangeInfo"][offerId - 1];
  const int64_t usedTimes = offer["alreadyExchangeCount"].toInt(), price = offer["cost"].toInt();
  // Too few points are reported before a reached limit. The limit holds only for listed offers,
  // and all points can be exchanged as often as there are some.
  const int refusalCode = price > ownedPoints ? kTooFewPointsCode
                          : offerId != kAllPointsOfferId && usedTimes >= offer["limitCount"].toInt()
                              ? kLimitReachedCode
                              : 0;
  if (refusalCode) return refusalReply(replies, refusalCode);
  subtractAmount(game, "duelPoints", price);
  // The number of uses is stored for each offer, and is what the limit is compared with.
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
  // Stays null if the shop id is unknown. The number of draws then reads as 0, and the request is
  // refused.
  Value pack;
  for (const Value& offer : info["shopInfo"])
    if (offer["shopId"] == request["shopId"]) pack = offer;
  const int64_t remainingDraws = pack["remainLotteryCount"].toInt();
  if (remainingDraws <= 0) return refusalReply(replies, kNoDrawsCode);
  Value& reply = replies.at("ACTIVE_PRIVILEGE_BONUS_POOL_LOTTERY_ACKC");
  const Value &poolShare = reply["privilegeBonusPoolDivide"],
              &itemId = pack["lotteryItemIds"][kPrizeIndex],
              &count = pack["lotteryItemNums"][kPrizeIndex];
  // The pool loses `divideGold`, but the player below gets `finalDivideGold`. These are two
  // separate fields and can differ.
  const int64_t remainingPool = info["activityAwardPool"].toInt() - poolShare["divideGold"].toInt();
  Inventory& inventory = game.inventories[game.playerId()];
  addItem(inventory, int(itemId.toInt()), count.toInt());
  addItem(inventory, idOf("GOLD"), poolShare["finalDivideGold"].toInt());
  // Each pack has its own counter, whose name ends with its shop id, such as "poolDraws12".
  subtractAmount(game, "poolDraws" + request["shopId"].toText(), 1);
  game.playerFacts.set("bonusPool", remainingPool);
  // Adds the prize to a list that keeps earlier ones, with the time in milliseconds.
  game.playerFacts.at("poolPrizes")
      .push({{"itemId", itemId}, {"itemNum", count}, {"time", wallMillis()}});
  // The new values are calculated from what was read before the draw, so the info file isn't read
  // again.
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
  // More packs than there are rates count as the last rate, which keeps the index inside the list.
  const size_t packCount = std::min<size_t>(info["alreadyBuyCount"].toInt(), rates.size());
  // Without a pack there is no rate, and 0 percent makes the pool empty. The test also keeps the
  // index from going below 0.
  const int64_t percent = packCount > 0 ? rates[packCount - 1]["rate"].toInt() : 0;
  // Multiplied before it is divided, so that whole numbers lose little: 15,000 gold at 120 percent
  // make 18,000. The result replaces the raw value, so this must run just once for each reply.
  info.set("extraGoldPool", info["extraGoldPool"].toInt() * percent / 100);
  return replies;
}

Value claimPlayerPool(GameServer& game, const Value& request, Value replies) {
  constexpr int kNothingToClaimCode = 5;
  // Uses the same calculation as the info request, so the player gets the amount that he was
  // shown.
  const Value infoReplies = fillPlayerPool(game, request,
                                           game.repliesFromFile("active_privilege_choose_info")),
              info = infoReplies["ACTIVE_PRIVILEGE_CHOOSE_INFO_ACKC"];
  // Only what is new since the last claim is paid. With 18,000 in the pool and 6000 received,
  // 12,000 are left.
  const int64_t unclaimedGold = info["extraGoldPool"].toInt() - info["receiveGold"].toInt();
  if (unclaimedGold <= 0) return refusalReply(replies, kNothingToClaimCode);
  // Stores the whole pool as taken, not the amount of this claim. Otherwise the difference would
  // be wrong from the second claim on.
  game.playerFacts.set("ownTaken", info["extraGoldPool"]);
  replies.at("ACTIVE_PRIVILEGE_CHOOSE_AWARD_ACKC").set("growValue", Value::list({unclaimedGold}));
  return replies;
}

// The leaderboard by gold. The others show how often something happened in games that don't exist
// here. So their numbers are smaller, and the player has no place.
Value fillRanks(GameServer& game, const Value& request, Value replies) {
  constexpr int kGoldRankType = 1;
  Value& ranks = replies.at("GAME_RANK_SEACH_ACKC").at("ranks");
  // The rows are copied into a vector, in which they can be removed and sorted, and are written
  // back at the end.
  std::vector<Value> rows(ranks.begin(), ranks.end());
  if (request["rankType"] != kGoldRankType)
    std::erase_if(rows, [&](const Value& row) { return row["playerId"] == game.playerId(); });
  // The highest score comes first. Rows with equal scores keep their order.
  std::ranges::stable_sort(rows, std::greater(),
                           [](const Value& row) { return row["score"].toInt(); });
  for (int64_t rank = 1; Value & row : rows) {
    // The score falls with the rank and with the type. For type 2, the first place gets 200 / 3 =
    // 66 and the second 200 / 4 = 50. The row must be sorted before this, since the old score is
    // lost here.
    if (request["rankType"] != kGoldRankType)
      row.set("score", 200 / (rank + std::max<int64_t>(0, request["rankType"].toInt())));
    // Increased only here, because the score above needs the same rank.
    row.set("rank", rank++);
  }
  ranks = rows;
  return replies;
}

// The leaderboards of activities and zones. The player has a place only with enough points.
Value dropLowScores(GameServer&, const Value&, Value replies) {
  Value& info = replies.at(replies.fields().front().name);
  // At least 1, so rows without points are dropped even if the reply names no limit.
  const int64_t minScore = std::max<int64_t>(1, info["rankLimit"].toInt());
  for (const char* listField : {"dayRanks", "activityRanks"}) {
    // Not every leaderboard has both lists. A missing one isn't added.
    if (!info.has(listField)) continue;
    Value rankedRows = Value::list();
    // The rows hold their points either in `score` or in `credits`.
    for (const Value& row : info[listField])
      if (row[row.has("score") ? "score" : "credits"].toInt() >= minScore) rankedRows.push(row);
    info.set(listField, rankedRows);
  }
  return replies;
}

// The rewards for the conches of the day. One request claims all that the player has reached.
Value fillConchRewards(GameServer& game, const Value&, Value replies) {
  Value& info = replies.at("FISH_CONCH_DAY_INFO_ACKC");
  const int64_t claimedConches = game.playerFacts["today"]["claimedConches"].toInt(),
                wonConches = info["todayConch"].toInt();
  // The states are 2 for claimed, 1 for ready and 0 for not reached. With 10 conches claimed and
  // 30 won, a reward for 10 has the state 2, one for 30 the state 1 and one for 50 the state 0.
  // The claimed ones are tested first, since they are reached too.
  const auto stateFor = [&](const Value& neededConches) {
    return neededConches.toInt() <= claimedConches ? 2 : int(neededConches.toInt() <= wonConches);
  };
  Value& rewards = info.at("conchDayInfo");
  for (size_t i = 0; i < rewards.size(); ++i)
    rewards.at(i).set("state", stateFor(rewards[i]["conch"]));
  info.set("expertState", stateFor(info["conchExpert"]));
  return replies;
}

Value claimConchRewards(GameServer& game, const Value&, Value replies) {
  // Calculates the states as for the info request, so exactly the rewards that are shown as ready
  // can be claimed.
  const Value info = fillConchRewards(
      game, {}, game.repliesFromFile("fish_conch_day_info"))["FISH_CONCH_DAY_INFO_ACKC"];
  Value rewards = info["conchDayInfo"], ids = Value::list(), counts = Value::list();
  // The expert reward has its own fields in the info. As one more row, it goes through the same
  // loop as the others.
  rewards.push({{"state", info["expertState"]},
                {"growIds", info["expertIds"]},
                {"values", info["expertValues"]}});
  for (const Value& reward : rewards) {
    if (reward["state"] != 1) continue;
    // Each reward gives the first item of its lists.
    ids.push(reward["growIds"][0]);
    counts.push(reward["values"][0]);
  }
  if (ids.empty()) return {{"FISH_CONCH_DAY_AWARD_ACKC", {{"result", false}}}};
  // One number is enough to mark all of them: rewards up to this many conches now have the state
  // 2. If the player wins more on the same day, higher rewards can still become ready.
  game.playerFacts.at("today").set("claimedConches", info["todayConch"]);
  replies.at("FISH_CONCH_DAY_AWARD_ACKC").merge({{"growIds", ids}, {"values", counts}});
  return replies;
}

// The button for these rewards has a red dot if one can be claimed.
Value fillConchButton(GameServer& game, Value replies) {
  constexpr int kNothingToClaim = 1, kRedDot = 2;
  const Value info = fillConchRewards(
      game, {}, game.repliesFromFile("fish_conch_day_info"))["FISH_CONCH_DAY_INFO_ACKC"];
  // A reward that is claimed or not reached doesn't count, only the state 1. So the dot disappears
  // after claimConchRewards().
  const bool canClaim = info["expertState"] == 1 ||
                        std::ranges::any_of(info["conchDayInfo"], [](const Value& reward) {
                          return reward["state"] == 1;
                        });
  replies.at("FISH_CONCH_ZONE_INFO_ACKC").set("expertState", canClaim ? kRedDot : kNothingToClaim);
  return replies;
}

// The gift for catching a god several times in a day.
Value claimGodGift(GameServer& game, const Value& request, Value replies) {
  constexpr int kAlreadyClaimedCode = 1, kNotReachedCode = 2, kUnknownGodCode = 3;
  const Value info = game.repliesFromFile("fish_god_invite")["FISH_GOD_INVITE_ACKC"];
  // The ids start with 1. The id 0 becomes a very large unsigned index, so the one comparison
  // below refuses it along with ids that are too high.
  const auto index = size_t(request["godId"].toInt() - 1);
  if (index >= info["receive"].size()) return refusalReply(replies, kUnknownGodCode);
  // Tested before the number of catches, so a second claim gets the code for an already claimed
  // gift.
  if (info["receive"][index] != 0) return refusalReply(replies, kAlreadyClaimedCode);
  if (info["finishTimes"][index].toInt() < info["targetTimes"][index].toInt())
    return refusalReply(replies, kNotReachedCode);
  // Stored by the id of the god and for the current day, so each god has a gift of its own.
  game.playerFacts.at("today").at("godGifts").set(request["godId"].toText(), 1);
  replies.at("FISH_GOD_INVITE_RECEIVE_ACKC")
      .merge({{"addGrowId", Value::list({info["growId"][index]})},
              {"addGrowValue", Value::list({info["growValue"][index]})}});
  return replies;
}

// The player chooses one of the extras of a pack.
Value chooseExtra(GameServer& game, const Value& request, Value) {
  // The prepared replies aren't used, because they were read before the choice was stored.
  const Value infoReplies = game.repliesFromFile("active_optional_gift_info");
  for (const Value& pack : infoReplies["ACTIVE_OPTIONAL_GIFT_INFO_ACKC"]["allInfo"])
    for (const Value& extra : pack["extras"])
      if (extra["id"] == request["choiceId"])
        game.playerFacts.at("extraChoice").set(pack["shopInfo"]["shopId"].toText(), extra["id"]);
  // Read again, so the reply already contains the new choice.
  return game.repliesFromFile("active_optional_gift_info");
}

// Rewards for payments on several days. The game expects their states to begin with 2.
Value shiftPaidDayStates(GameServer&, const Value&, Value replies) {
  for (const char* listField : {"awardInfo", "dayAwardInfo"}) {
    Value& rewards = replies.at("ACTIVE_CHARGE_CONTINUE_INFO_ACKC").at(listField);
    // The states 0 and 1 become 2 and 3. Since the old value is raised in place, this must run
    // only once for each reply.
    for (size_t i = 0; i < rewards.size(); ++i)
      rewards.at(i).set("status", rewards[i]["status"].toInt() + 2);
  }
  return replies;
}

// The sign-in for newcomers. A day that the player has missed can be signed later.
Value markMissedSignIns(GameServer&, const Value&, Value replies) {
  constexpr int kClaimable = 1, kMissed = 3;
  Value& info = replies.at("ACTIVE_NOVICE_SIGN_INFO_ACKC");
  Value& days = info.at("signInfo");
  // Only days that could still be claimed change. On day 4, an unsigned day 2 gets the state 3,
  // while day 4 itself stays claimable and signed days keep their state.
  for (size_t i = 0; i < days.size(); ++i)
    if (days[i]["state"] == kClaimable && days[i]["dayId"].toInt() < info["noviceSignDay"].toInt())
      days.at(i).set("state", kMissed);
  return replies;
}

}  // namespace

void addActivityHandlers(GameServer& game) {
  // Several leaderboards share dropLowScores(), which works on the first message and so doesn't
  // depend on the name of the request.
  addHandlers(game, {{"task_info", listDailyTasks},
                     {"task_receive_award", claimDailyTaskReward},
                     {"task_akey_receive_award", claimAllLobbyTaskRewards},
                     {"active_condition_get", claimConditionReward},
                     {"color_exchange", exchangeDragonCards},
                     {"game_rank_seach", fillRanks},
                     {"fish_conch_day_info", fillConchRewards},
                     {"fish_conch_day_award", claimConchRewards},
                     {"fish_god_invite_receive", claimGodGift},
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
                     {"active_star_plate_diamond_reset", resetStarPlate},
                     {"active_star_plate_get_total_award", claimStarPlateReward},
                     {"active_revelry_night_fire", shootFireworks},
                     {"active_fight_fish_lottery", fightDuel},
                     {"active_fight_fish_exchange", exchangeDuelPoints},
                     {"active_privilege_bonus_pool_lottery", drawPoolPrize},
                     {"active_privilege_choose_info", fillPlayerPool},
                     {"active_privilege_choose_award", claimPlayerPool},
                     {"active_charge_continue_info", shiftPaidDayStates},
                     {"active_novice_sign_info", markMissedSignIns},
                     {"active_optional_gift_choice", chooseExtra}});
  // The items in this reply are totals. addHandlers() would count them as won.
  game.handlers["fish_conch_zone_info"] = [&](const Value&, Value replies) {
    // The lambda keeps a reference to the game server, which also holds the handler, so the
    // reference stays valid as long as the handler exists.
    return fillConchButton(game, std::move(replies));
  };
}
