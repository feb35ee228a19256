/*
 * Answers the requests of the small games and activities, and is entered through addSmallGames(),
 * which registers the functions by request name. A handler gets the request and a prepared reply,
 * and usually compares the request with the info reply of the same activity, which it reads
 * through repliesFromFile(). Progress is kept in game.facts and goods in game.inventories, both
 * shared with the rest of the server. Claims that only pick a reward from a list have no function
 * of their own: a row of kListedRewards gives them a condition, isReached(), and a handler,
 * claimListed(), which both find the reward through findListed().
 */
#include "peer/SmallGames.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "module/public/script/utils/Items.h"
#include "peer/GameServer.h"
#include "peer/PeerTables.h"
#include "peer/Trades.h"

namespace {

// The reward for a task of the lobby.
Value claimTask(GameServer&, const Value& request, Value replies) {
  // Only the first item of the reward is reported, even if the text names several.
  const Value task = lobbyRow("hall_tasks", "id", request["taskId"]),
              won = awardItems(task["reward"].toText())[0];
  // For another gameId, or a task that the table doesn't have, the prepared reply goes out
  // unchanged.
  if (request["gameId"].toInt() == 0 && task)
    replies.at("TASK_RECEIVE_AWARD_ACKC")
        .merge(
            {{"growId", Value::list({won["growId"]})}, {"growValue", Value::list({won["value"]})}});
  return replies;
}

// The rewards for all completed tasks of the lobby.
Value claimAllTasks(GameServer& game, const Value&, Value replies) {
  constexpr int kActivity = 10;  // what each task adds to the activity of the day
  const Value infoReplies = game.repliesFromFile("task_info");
  Value& reply = replies.at("TASK_AKEY_RECEIVE_AWARD_ACKC");
  for (const Value& task : infoReplies["TASK_INFO_ACKC"]["hallTasks"]) {
    // Skipping the claimed tasks keeps a repeated request from paying twice.
    if (!task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    Value& today = game.facts.at("today");
    today.at("task").set(task["taskId"].toText(), true);
    // Three tasks claimed at an activity of 20 make 50.
    today.set("activity", today["activity"].toInt() + kActivity);
    reply.at("awardTaskIds").push(task["taskId"]);
    giveItems(game.inventories[game.player()], task, reply);
  }
  // This is also set when no task was ready; the reply then shows the sum as it was.
  reply.set("curActivity", game.facts["today"]["activity"]);
  return replies;
}

// The reward for a condition of an activity, from the list of its conditions.
Value claimCondition(GameServer& game, const Value& request, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_condition_seach_main"),
              conditions = infoReplies["ACTIVE_CONDITION_MAIN_ACKC"]["activeConditionInfos"];
  // The request names the condition in its field "order". The items go straight into the inventory
  // and the reply isn't changed; an unknown number gives nothing.
  for (const Value& condition : conditions)
    if (condition["id"] == request["order"])
      for (const Value& item : awardItems(condition["award"].toText()))
        addItem(game.inventories[game.player()], int(item["growId"].toInt()),
                item["value"].toInt());
  return replies;
}

// Exchanges dragon cards for a reward: with type 2 by the requested offer, otherwise by the second
// offer, which takes several cards.
Value exchangeCards(GameServer& game, const Value& request, Value replies) {
  constexpr int kRequestedOffer = 2, kSecondOffer = 2;
  // Both constants are 2 but mean different things: one is a value of the request's type, the
  // other a typeId in the table of offers.
  const Value offer = request["type"] == kRequestedOffer ? request["color"] : Value(kSecondOffer);
  Value cardIds = Value::list(), remaining = Value::list(),
        &reply = replies.at("COLOR_EXCHANGE_ACKC");
  const Value offers = roomTable("color-exchange");
  for (const Value& row : offers) {
    if (!(row["typeId"] == offer)) continue;
    for (const Field& card : row["cards"].fields()) {
      const int id = idOf(std::string(card.name));
      cardIds.push(id);
      // The subtraction yields the new count, so "remaining" gets exactly one entry for each entry
      // of cardIds. The two lists are sent side by side and must keep the same order.
      remaining.push(game.inventories[game.player()][id] -= card.value.toInt());
    }
    for (const Field& item : row["reward"].fields()) {
      reply.at("growIds").push(idOf(std::string(item.name)));
      reply.at("values").push(item.value);
    }
  }
  reply.merge({{"colorId", cardIds}, {"colorNum", remaining}});
  return replies;
}

// Throws cannon balls at the monster. Each throw gives a reward. When the monster is defeated, the
// player also gets the reward of its level, and the next monster appears.
Value throwBalls(GameServer& game, const Value& request, Value replies) {
  Value& reply = replies.at("ACTIVE_DRIVE_MONSTER_THROW_CANNON_BALL_ACKC");
  const Value infoReplies = game.repliesFromFile("active_drive_monster_info"),
              levelInfo = infoReplies["ACTIVE_DRIVE_MONSTER_INFO_ACKC"]["passLevelInfo"];
  const int64_t owned = levelInfo["cannonBall"].toInt(), level = levelInfo["curLevel"].toInt();
  // Levels count from 1, the list from 0.
  const Value monster = levelInfo["levels"][level - 1];
  // A throwType of -1 throws all balls that the player owns; any other takes the fixed number of
  // the current level.
  const int64_t ballsPerThrow = monster["throwBallCount"].toInt(),
                balls = request["throwType"] == -1 ? owned : ballsPerThrow;
  // Refuses before anything is changed, both for a player without balls and for one who has fewer
  // than a throw takes.
  if (balls == 0 || balls > owned) return {{replies.fields().front().name, {{"resultId", 2}}}};
  // Each ball takes 60 from the monster, on top of the earlier damage: 10 balls after a damage of
  // 300 make 900.
  const int64_t damage = levelInfo["alreadyHuntMonsterHp"].toInt() + 60 * balls;
  const bool isPassed = damage >= monster["monsterMaxHp"].toInt(),
             isLast = level == levelInfo["totalLevel"].toInt();
  Value& facts = game.facts.at("monster");
  Inventory& inventory = game.inventories[game.player()];
  inventory[idOf("Active_Shell")] -= balls;
  // The winnings are collected apart from the reply, because the reply is itself the source of the
  // reward for a throw.
  Value won;
  // The last argument is the number of throws, rounded up: 25 balls at 10 per throw count as 3,
  // since (25 + 9) / 10 is 3.
  giveItems(inventory, reply, won, (balls + ballsPerThrow - 1) / ballsPerThrow);
  if (isPassed) giveItems(inventory, monster, won);
  reply.merge(won);
  // Damage beyond the monster's last point is dropped, so the next one starts unhurt. After the
  // last level the level stays, and the same monster can be fought again. The new score builds on
  // the rankScore that the reply still holds, so this has to come before the merge below, which
  // overwrites it.
  facts.merge({{"hurt", isPassed ? 0 : damage},
               {"level", level + (isPassed && !isLast ? 1 : 0)},
               {"score", reply["rankScore"].toInt() + 2 * balls}});
  reply.merge({{"rankScore", facts["score"]},
               {"cannonBall", owned - balls},
               {"curLevel", facts["level"]},
               {"passLevel", isPassed},
               {"repeatLevel", isPassed && isLast},
               {"addRankScore", 2 * balls},
               {"hurtMonsterHp", 60 * balls},
               {"alreadyHuntMonsterHp", facts["hurt"]},
               {"costCannonBall", balls}});
  return replies;
}

// Gives all rewards of a list that the player has reached and not claimed yet. The fact stores the
// claimed ones.
template <typename IsReached>
Value claimAllReached(GameServer& game, const Value& rewards, const char* fact, Value replies,
                      IsReached isReached) {
  // The result code for a claim when no reward is ready.
  constexpr int kNothing = 2;
  // The reply to fill is the first record in replies, so the same code serves requests with
  // different reply names.
  Value& reply = replies.at(replies.fields().front().name);
  for (const Value& reward : rewards) {
    if (reward["alreadyGetAward"].toBool() || !isReached(reward)) continue;
    // Claims are stored by the reward's id, so ids must be unique within one fact.
    game.facts.at(fact).set(reward["id"].toText(), true);
    reply.at("ids").push(reward["id"]);
    giveItems(game.inventories[game.player()], reward, reply);
  }
  // The list "ids" appears with the first reward given, so without it nothing was claimed. The
  // prepared reply must therefore not bring such a list along.
  return reply.has("ids") ? replies : refused(replies, kNothing);
}

// Cannon balls for payments.
Value claimBalls(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_drive_monster_info"),
              info = infoReplies["ACTIVE_DRIVE_MONSTER_INFO_ACKC"]["cannonBallGetInfo"];
  return claimAllReached(game, info["chargeRebates"], "ballsForPayments", std::move(replies),
                         [&](const Value& reward) {
                           // The total is compared, not used up: with payments of 100, goals of 30
                           // and of 100 are both reached.
                           return info["totalCharge"].toInt() >= reward["needCharge"].toInt();
                         });
}

// Rewards for newcomers who stay online. Some can only be claimed from the second day on.
Value claimOnlineRewards(GameServer& game, const Value&, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_novice_online_info"),
              info = infoReplies["ACTIVE_NOVICE_ONLINE_INFO_ACKC"];
  return claimAllReached(
      game, info["awardInfo"], "onlineRewards", std::move(replies), [&](const Value& reward) {
        // The online time must suffice in any case. The second day matters only for rewards that
        // ask for it.
        return info["totalFishOnlineSecond"].toInt() >= reward["needTotalFishOnlineTime"].toInt() &&
               (info["activeTimeSecondDayAfter"].toBool() || !reward["needSecondDayGet"].toBool());
      });
}

// Draws the stars one after the other. The third starts a lucky time of 30 minutes.
Value drawStar(GameServer& game, const Value& request, Value replies) {
  constexpr int kLuckyStar = 2, kLuckSeconds = 1800;
  const std::string group = request["groupId"].toText();
  // The request counts the groups from 1, hence the subtraction.
  const Value infoReplies = game.repliesFromFile("active_star_plate_info"),
              plate = infoReplies["ACTIVE_STAR_PLATE_INFO_ACKC"]["starPlateGroupInfo"]
                                 [request["groupId"].toInt() - 1];
  // A plate has six stars, and the index starts again after them: with 8 earlier draws it is 8 % 6
  // = 2, which is the third star again.
  const int64_t draws = plate["alreadyLotteryCount"].toInt(), starIndex = draws % 6;
  // The end time is in seconds, unlike wallMillis(). A 0 means that this draw brought no lucky
  // time.
  const int64_t luckyUntil = starIndex == kLuckyStar ? wallMillis() / 1000 + kLuckSeconds : 0;
  const Value& drawnShopId = plate["awardItems"][starIndex]["shopId"];
  // The whole record of the group is replaced, so all three values have to be given each time. The
  // same values go into the reply below.
  game.facts.at("star").set(group,
                            {{"used", draws + 1}, {"drawn", drawnShopId}, {"luck", luckyUntil}});
  replies.at("ACTIVE_STAR_PLATE_LOTTERY_ACKC")
      .merge({{"alreadyLotteryCount", draws + 1},
              {"lotteryShopId", drawnShopId},
              {"luckyPlateExpiredTime", luckyUntil}});
  return replies;
}

// Each shot takes 10 fireworks and earns 20 points, so a request for 3 shots needs 30 fireworks
// and earns 60 points. With too few fireworks nothing is shot at all, not even a part of the
// request.
Value shootFireworks(GameServer& game, const Value& request, Value replies) {
  constexpr int kFireworksPerShot = 10, kPointsPerShot = 20, kTooFew = 3;
  const int64_t shots = request["times"].toInt();
  // Reads the info reply anew at every call. The check below needs the amounts before the shots,
  // the reply those after them, so a value kept from the first call would be out of date.
  const auto valueOf = [&](const char* field) {
    const Value infoReplies = game.repliesFromFile("active_revelry_night_info");
    return infoReplies["ACTIVE_REVELRY_NIGHT_INFO_ACKC"][field].toInt();
  };
  if (valueOf("hasFireworks") < kFireworksPerShot * shots) return refused(replies, kTooFew);
  spend(game, "fireworks", kFireworksPerShot * shots);
  // The negative amount turns the spending into a gain.
  spend(game, "splendour", -kPointsPerShot * shots);
  replies.at("ACTIVE_REVELRY_NIGHT_FIRE_ACKC")
      .merge({{"hasFireworks", valueOf("hasFireworks")}, {"hasPoint", valueOf("hasPoint")}});
  return replies;
}

// A duel costs the points of its arena, and gives the arena's prizes.
Value duel(GameServer& game, const Value& request, Value replies) {
  const Value infoReplies = game.repliesFromFile("active_fight_fish_info"),
              info = infoReplies["ACTIVE_FIGHT_FISH_INFO_ACKC"],
              arena = info["houseInfo"][request["houseType"].toInt() - 1];
  // The points are read before spend() is called, so the reply has to subtract the price itself.
  const int64_t price = arena["point"].toInt(), owned = info["fishPoint"].toInt();
  if (owned < price) return {{"ACTIVE_FIGHT_FISH_LOTTERY_ACKC", {{"resultId", 3}}}};
  spend(game, "duelPoints", price);
  replies.at("ACTIVE_FIGHT_FISH_LOTTERY_ACKC")
      .merge({{"fishPoint", owned - price},
              {"growId", arena["growId"]},
              {"growValue", arena["growValue"]}});
  return replies;
}

// Exchanges duel points for an item. With the id -1, exchanges all of them for gold.
Value exchangePoints(GameServer& game, const Value& request, Value replies) {
  constexpr int kAll = -1;
  const Value infoReplies = game.repliesFromFile("active_fight_fish_info"),
              info = infoReplies["ACTIVE_FIGHT_FISH_INFO_ACKC"];
  const int64_t owned = info["fishPoint"].toInt(), id = request["exchangeId"].toInt();
  // The offer for all points is made up here, in the same form as the listed ones. Its cost is at
  // least 1, so that a player with 0 points is refused instead of getting 0 gold. With 50 points
  // and a rate of 100 it costs 50 and gives 5000 gold.
  Value offer{{"cost", std::max<int64_t>(owned, 1)},
              {"growId", Value::list({idOf("GOLD")})},
              {"growValue", Value::list({owned * info["fishPointExchangeGold"].toInt()})}};
  if (id != kAll) offer = info["exchangeInfo"][id - 1];
  // The made-up offer has no count and no limit, which is why the limit is checked only for listed
  // ones.
  const int64_t usedTimes = offer["alreadyExchangeCount"].toInt(), price = offer["cost"].toInt();
  // Too few points are reported before a used-up limit when both apply.
  const int refusal = price > owned                                            ? 1
                      : id != kAll && usedTimes >= offer["limitCount"].toInt() ? 4
                                                                               : 0;
  if (refusal) return {{"ACTIVE_FIGHT_FISH_EXCHANGE_ACKC", {{"resultId", refusal}}}};
  spend(game, "duelPoints", price);
  // The new total is stored under the offer's number, not added to what the fact holds.
  game.facts.at("duelSwaps").set(std::to_string(id), usedTimes + 1);
  replies.at("ACTIVE_FIGHT_FISH_EXCHANGE_ACKC")
      .merge({{"fishPoint", owned - price},
              {"alreadyExchangeCount", usedTimes + 1},
              {"growId", offer["growId"]},
              {"growValue", offer["growValue"]}});
  return replies;
}

// Gives a share of the gold pool, and always the third prize of the pack.
Value drawFromPool(GameServer& game, const Value& request, Value replies) {
  constexpr int kPrizeIndex = 2;
  const Value infoReplies = game.repliesFromFile("active_privilege_bonus_pool_info"),
              info = infoReplies["ACTIVE_PRIVILEGE_BONUS_POOL_INFO_ACKC"];
  // Stays null if no offer has the requested shop id. It then has no draws left either, and the
  // request is refused below.
  Value pack;
  for (const Value& offer : info["shopInfo"])
    if (offer["shopId"] == request["shopId"]) pack = offer;
  const int64_t remainingDraws = pack["remainLotteryCount"].toInt();
  if (remainingDraws <= 0) return {{"ACTIVE_PRIVILEGE_BONUS_POOL_LOTTERY_ACKC", {{"resultId", 3}}}};
  Value& reply = replies.at("ACTIVE_PRIVILEGE_BONUS_POOL_LOTTERY_ACKC");
  // The share comes from the prepared reply, the prize from the info reply. The three lists of a
  // pack, with ids, items and counts, belong together by index.
  const Value &share = reply["privilegeBonusPoolDivide"],
              &item = pack["lotteryItemIds"][kPrizeIndex],
              &count = pack["lotteryItemNums"][kPrizeIndex];
  // Two amounts are involved: the pool shrinks by divideGold, while the player gets
  // finalDivideGold.
  const int64_t pool = info["activityAwardPool"].toInt() - share["divideGold"].toInt();
  Inventory& inventory = game.inventories[game.player()];
  addItem(inventory, int(item.toInt()), count.toInt());
  addItem(inventory, idOf("GOLD"), share["finalDivideGold"].toInt());
  // Draws are counted for each pack separately, since the shop id is part of the counter's name.
  spend(game, "poolDraws" + request["shopId"].toText(), 1);
  game.facts.set("bonusPool", pool);
  game.facts.at("poolPrizes").push({{"itemId", item}, {"itemNum", count}, {"time", wallMillis()}});
  reply.merge({{"remainLotteryCount", remainingDraws - 1},
               {"activityAwardPool", pool},
               {"lotteryId", pack["lotteryIds"][kPrizeIndex]},
               {"lotteryItemId", item},
               {"lotteryItemNum", count}});
  return replies;
}

// Each bought pack adds gold to the player's pool. The more packs he has, the higher is the rate
// for the whole pool.
Value showOwnPool(GameServer&, const Value&, Value replies) {
  Value& info = replies.at("ACTIVE_PRIVILEGE_CHOOSE_INFO_ACKC");
  const Value& rates = info["rateInfo"];
  // Packs beyond the last rate don't raise it further: with 3 packs and 2 rates, the second rate
  // applies.
  const size_t packs = std::min<size_t>(info["alreadyBuyCount"].toInt(), rates.size());
  const int64_t percent = packs > 0 ? rates[packs - 1]["rate"].toInt() : 0;
  // Replaces the full amount by the player's part, rounded down: 2000 at 50 percent become 1000,
  // and without a pack it is 0. It must run only once on a record, or the rate would be applied
  // twice.
  info.set("extraGoldPool", info["extraGoldPool"].toInt() * percent / 100);
  return replies;
}

// Pays what the pool has gained since the last claim. The amount goes through showOwnPool() on a
// freshly read record, so the claim uses the same rate as the display.
Value claimOwnPool(GameServer& game, const Value& request, Value replies) {
  const Value infoReplies =
                  showOwnPool(game, request, game.repliesFromFile("active_privilege_choose_info")),
              info = infoReplies["ACTIVE_PRIVILEGE_CHOOSE_INFO_ACKC"];
  const int64_t remaining = info["extraGoldPool"].toInt() - info["receiveGold"].toInt();
  if (remaining <= 0) return {{"ACTIVE_PRIVILEGE_CHOOSE_AWARD_ACKC", {{"resultId", 5}}}};
  // Stores the whole amount, not just the part paid now. With a pool of 1000 and 400 already
  // received, 600 are paid and 1000 is stored.
  game.facts.set("ownTaken", info["extraGoldPool"]);
  replies.at("ACTIVE_PRIVILEGE_CHOOSE_AWARD_ACKC").set("growValue", Value::list({remaining}));
  return replies;
}

// The leaderboard by gold. The others show how often something happened, so their numbers are
// smaller.
Value showRanks(GameServer&, const Value& request, Value replies) {
  constexpr int kGold = 1;
  Value& ranks = replies.at("GAME_RANK_SEACH_ACKC").at("ranks");
  std::vector<Value> rows(ranks.begin(), ranks.end());
  // Highest score first; rows with equal scores keep their order, but still get different ranks.
  std::ranges::stable_sort(rows, std::greater(),
                           [](const Value& row) { return row["score"].toInt(); });
  for (int64_t rank = 1; Value & row : rows) {
    // The made-up scores fall with the rank, so the sorted order stays valid: for type 2 the first
    // three rows get 200/3 = 66, 200/4 = 50 and 200/5 = 40. Negative types count as 0, which keeps
    // the divisor at 1 or more.
    if (request["rankType"] != kGold)
      row.set("score", 200 / (rank + std::max<int64_t>(0, request["rankType"].toInt())));
    row.set("rank", rank++);
  }
  ranks = rows;
  return replies;
}

// Adds to each pack which of its extras the player has chosen.
Value showChoices(GameServer& game, const Value&, Value replies) {
  Value& packs = replies.at("ACTIVE_OPTIONAL_GIFT_INFO_ACKC").at("allInfo");
  // If the facts hold several extras of one pack, the last one in its list is shown.
  for (size_t i = 0; i < packs.size(); ++i)
    for (const Value& extra : packs[i]["extras"])
      if (game.facts["extras"].has(extra["id"].toText())) packs.at(i).set("choiceId", extra["id"]);
  return replies;
}
// Answers with the complete info record instead of the prepared reply, so that the choices of all
// packs are shown. It stores nothing itself and reads only what the facts already hold.
Value chooseExtra(GameServer& game, const Value& request, Value) {
  return showChoices(game, request, game.repliesFromFile("active_optional_gift_info"));
}

// Rewards for payments on several days. The game expects their states to begin with 2.
Value showPaidDays(GameServer&, const Value&, Value replies) {
  for (const char* list : {"awardInfo", "dayAwardInfo"}) {
    Value& rewards = replies.at("ACTIVE_CHARGE_CONTINUE_INFO_ACKC").at(list);
    // Only the outgoing reply is shifted, so a status of 0 is sent as 2. isReached() reads the
    // record without this shift and relies on 0 meaning "not reached".
    for (size_t i = 0; i < rewards.size(); ++i)
      rewards.at(i).set("status", rewards[i]["status"].toInt() + 2);
  }
  return replies;
}

// The sign-in for newcomers. A day that the player has missed can be signed later.
Value showNoviceSigns(GameServer&, const Value&, Value replies) {
  constexpr int kReady = 1, kMissed = 3;
  Value& info = replies.at("ACTIVE_NOVICE_SIGN_INFO_ACKC");
  // Stops before the current day, which stays ready: on day 4, only days 1 to 3 can become missed.
  // Days in another state are left alone.
  for (int64_t day = 1; day < info["noviceSignDay"].toInt(); ++day)
    if (Value& sign = info.at("signInfo").at(day - 1); sign["state"] == kReady)
      sign.set("state", kMissed);
  return replies;
}

// Requests that claim a reward by its number. The reward is in the lists of the info reply.
struct ListedReward {
  // The request whose reply lists the rewards, and the request that claims one of them. Several
  // claims may share one info request.
  const char *info, *claim;
  std::vector<const char*> lists;  // by awardType, from 1
  bool isFund = false;  // the player first has to buy the goods with the reward's shop id
};
// A new row is enough to support another claim, as addSmallGames() goes through the whole table.
// The registered functions keep references to the rows, so the table has to exist as long as they
// do.
const ListedReward kListedRewards[] = {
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
    {"active_official_recharge_info",
     "active_official_recharge_get_award",
     {"", "officialRechargeTotalInfo"}},
    {"active_regress_info", "active_regress_get_charge_award", {"chargeInfo"}},
    {"active_regress_info", "active_regress_sign", {"signInfo"}},
    {"fish_coupon_daily_award_info", "fish_coupon_daily_award_get", {"awardInfo"}}};

// Used for rewards as well as for requests, which may call the same number by different names. If
// a record has several of these fields, the first in this order counts, so the order matters.
// Without any of them the result is null.
Value rewardNumber(const Value& record) {
  for (const char* name : {"taskId", "id", "dayId", "awardId", "receiveId", "categoryId"})
    if (record.has(name)) return record[name];
  return {};
}

// Returns the reward with this number. If it is a step of a group of tasks, adds their progress.
Value rewardOf(const Value& rewards, const Value& number) {
  // Searches depth first: a reward is compared before its inner lists, and the first match ends
  // the search. If a group itself matches, its reward for finishing all tasks is returned instead
  // of the group.
  for (const Value& reward : rewards) {
    if (rewardNumber(reward) == number)
      return reward.has("taskAllDoneInfo") ? reward["taskAllDoneInfo"] : reward;
    for (const char* inner : {"groupInfo", "taskInfo"})
      if (Value found = rewardOf(reward[inner], number)) {
        // A step's own progress takes precedence. Otherwise it gets that of its group, since
        // isReached() sees only the returned record and not the group around it.
        if (!found.has("curProgress")) found.set("curProgress", reward["curProgress"]);
        return found;
      }
  }
  return {};
}

// The record with the rewards, and the requested reward.
std::pair<Value, Value> findListed(const GameServer& game, const ListedReward& listed,
                                   const Value& request) {
  const Value infoReplies = game.repliesFromFile(listed.info),
              info = infoReplies.fields().front().value;
  // The awardType matters only if there are several lists; 1 then means the first. With a number
  // outside them, at() below throws std::out_of_range.
  const size_t list = listed.lists.size() > 1 ? size_t(request["awardType"].toInt()) - 1 : 0;
  return {info, rewardOf(info[listed.lists.at(list)], rewardNumber(request))};
}

// Whether the player has done what the reward requires.
bool isReached(const GameServer& game, const ListedReward& listed, const Value& request) {
  // The checks go from the most specific to the most general: a missing purchase refuses at once,
  // then a stored state decides alone, and only without one are prices and progress compared.
  const auto [info, reward] = findListed(game, listed, request);
  // A fund has one shop id for all its rewards, unless a reward names its own.
  const Value& shopId = (reward.has("shopId") ? reward : info)["shopId"];
  if (listed.isFund && !game.facts["bought"].has(shopId.toText())) return false;
  for (const char* state : {"state", "status"})
    if (reward.has(state)) return reward[state] != 0;
  // Every price of the combination must have been paid. A reward without a combination passes, as
  // the loop has nothing to go through.
  for (const Value& price : reward["priceCombine"])
    if (!info["alreadyBuyPrices"].contains(price)) return false;
  // Only the reward for the largest payment of the day isn't in a list.
  if (!reward) return info["curMaxCharge"].toInt() >= info["chargeTaskProgress"].toInt();
  // Without any of these fields the goal stays 0; if there are several, the last one in the list
  // counts.
  int64_t goal = 0;
  for (const char* field : {"totalProgress", "buyTimes", "needCharge"})
    if (reward.has(field)) goal = reward[field].toInt();
  // The first value that exists decides, so the reward's own progress comes before the totals of
  // the activity. A reward with needCharge 98 and no progress of its own is reached at a
  // totalCharge of 120.
  for (const Value& progress : {reward["curProgress"], info["curTotalCharge"], info["totalCharge"],
                                info["totalBuyShopCount"], info["shopInfo"]["alreadyBuyCount"]})
    if (!progress.isNull()) return progress.toInt() >= goal;
  // Nothing in the records speaks against the claim.
  return true;
}

// Some rewards are doubled from a certain VIP level on.
Value itemsFor(GameServer& game, const Value& reward) {
  // A level of 0, or none, means that the reward is never doubled. With level 3, a player of VIP
  // level 3 or higher gets 1000 instead of 500.
  const int64_t level = reward["awardDoubleVip"].toInt();
  const bool isDoubled = level > 0 && game.inventories[game.player()][idOf("VIP")] >= level;
  // Rewards name their items in one of two ways; the result uses growId and growValue for both.
  const bool isNamed = reward.has("awardGrowId");
  Value counts = Value::list();
  for (const Value& count : reward[isNamed ? "awardGrowValue" : "growValue"])
    counts.push(count.toInt() * (isDoubled ? 2 : 1));
  return {{"growId", reward[isNamed ? "awardGrowId" : "growId"]}, {"growValue", counts}};
}

// Doesn't check whether the reward was reached, since that is the task of the condition under the
// same request name. If the reward isn't in a list, as with the one for the largest payment, the
// prepared reply is returned unchanged.
Value claimListed(GameServer& game, const ListedReward& listed, const Value& request,
                  Value replies) {
  if (const Value reward = findListed(game, listed, request).second)
    replies.at(replies.fields().front().name).merge(itemsFor(game, reward));
  return replies;
}

}  // namespace

// Registers everything above with the server. The simple handlers are listed by name, and the
// claims from kListedRewards follow in a loop.
void addSmallGames(GameServer& game) {
  addHandlers(game, {{"task_receive_award", claimTask},
                     {"task_akey_receive_award", claimAllTasks},
                     {"active_condition_get", claimCondition},
                     {"color_exchange", exchangeCards},
                     {"game_rank_seach", showRanks},
                     {"active_drive_monster_throw_cannon_ball", throwBalls},
                     {"active_drive_monster_get_charge_award", claimBalls},
                     {"active_novice_online_award", claimOnlineRewards},
                     {"active_star_plate_lottery", drawStar},
                     {"active_revelry_night_fire", shootFireworks},
                     {"active_fight_fish_lottery", duel},
                     {"active_fight_fish_exchange", exchangePoints},
                     {"active_privilege_bonus_pool_lottery", drawFromPool},
                     {"active_privilege_choose_info", showOwnPool},
                     {"active_privilege_choose_award", claimOwnPool},
                     {"active_charge_continue_info", showPaidDays},
                     {"active_novice_sign_info", showNoviceSigns},
                     {"active_optional_gift_info", showChoices},
                     {"active_optional_gift_choice", chooseExtra}});
  for (const ListedReward& listed : kListedRewards) {
    // These functions are called after the loop has ended. That works because "listed" refers to a
    // row of the static table; a copy made in the loop would be gone by then. The game must
    // outlive them too.
    game.conditions[listed.claim] = [&](const Value& request) {
      return isReached(game, listed, request);
    };
    game.handlers[listed.claim] = game.withAccounting([&](const Value& request, Value replies) {
      return claimListed(game, listed, request, std::move(replies));
    });
  }
}
