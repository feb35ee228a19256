/*
 * Answers claims for activity rewards and for the newcomers' sign-in. A table pairs info requests
 * with the requests that claim their rewards, and the loop at the end registers a claim condition
 * and a handler for its entries. Both look the reward up in the info reply, so its goal, progress
 * and items come from there, while the claim only supplies the id and list type. The condition
 * only answers yes or no; the handler adds the items to the reply. The sign-in has its own
 * handler, which checks the day, records it and adds the items.
 */
#include "peer/lobby/ActivityRewards.h"

#include <algorithm>

#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"

namespace {

// Requests that claim a reward by its id. The reward is in the lists of the info reply.
struct ListedRewards {
  const char *infoRequest, *claimRequest;
  std::vector<const char*> listFields;  // by awardType, from 1
  bool isFund = false;  // the player first has to buy the goods with the reward's shop id
};
// An info request may repeat, but a claim request must be unique: it is the key for both the
// condition and the handler, so a later entry with the same name would replace the earlier one.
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
  // Only the last step is compared, so it has to be the one with the highest goal. With one group
  // at 10 of 10 and another at 3 of 8, the bonus gets curProgress 1 and totalProgress 2.
  const int64_t completeGroupCount = std::ranges::count_if(groups, [](const Value& group) {
    const Value& steps = group["taskInfo"];
    return group["curProgress"].toInt() >= steps[steps.size() - 1]["totalProgress"].toInt();
  });
  Value bonus = category["taskAllDoneInfo"];
  bonus.merge({{"curProgress", completeGroupCount}, {"totalProgress", groups.size()}});
  return bonus;
}

// Puts the computed progress into the info reply. findReward uses the same calculation for a
// claim, so the shown progress and the check agree.
Value fillChallengeBonuses(GameServer&, const Value&, Value replies) {
  Value& categories = replies.at("ACTIVE_CHALLENGE_TASK_INFO_ACKC").at("categoryInfo");
  for (size_t i = 0; i < categories.size(); ++i)
    categories.at(i).set("taskAllDoneInfo", challengeBonus(categories[i]));
  return replies;
}

// The first name present wins, so the order matters for records with several ids. Requests and
// rewards both go through here, which makes their ids comparable.
Value rewardId(const Value& record) {
  for (const char* idField : {"taskId", "id", "dayId", "awardId", "receiveId", "categoryId"})
    if (record.has(idField)) return record[idField];
  return {};
}

// Returns the reward with this id. If it is a step of a group of tasks, adds their progress.
Value findReward(const Value& rewards, const Value& id) {
  for (const Value& reward : rewards) {
    if (rewardId(reward) == id)
      return reward.has("taskAllDoneInfo") ? challengeBonus(reward) : reward;
    // Categories hold groups and groups hold steps, so the search goes down level by level. A
    // record is compared before its inner ones, and the first match ends the search.
    for (const char* innerListField : {"groupInfo", "taskInfo"})
      if (Value innerReward = findReward(reward[innerListField], id)) {
        // Steps share the counter of their group. Without the check, returning through the
        // category would overwrite the group's count.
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
  // With several lists, awardType 2 gives index 1, which is dayAwardInfo for
  // active_charge_continue_award. With a single list awardType is ignored. A type outside the
  // lists makes at() throw, and so does 0, which wraps to a huge index.
  const size_t listIndex =
      listedRewards.listFields.size() > 1 ? size_t(request["awardType"].toInt()) - 1 : 0;
  return {info, findReward(info[listedRewards.listFields.at(listIndex)], rewardId(request))};
}

// Whether the player has done what the reward requires.
bool canClaim(const GameServer& game, const ListedRewards& listedRewards, const Value& request) {
  const auto [info, reward] = findListedReward(game, listedRewards, request);
  const Value& shopId = (reward.has("shopId") ? reward : info)["shopId"];
  if (listedRewards.isFund && !game.playerFacts["bought"].has(shopId.toText())) return false;
  // A state field settles the claim by itself; prices and progress matter only for rewards without
  // one.
  for (const char* stateField : {"state", "status"})
    if (reward.has(stateField)) return reward[stateField] != 0;
  for (const Value& price : reward["priceCombine"])
    if (!info["alreadyBuyPrices"].contains(price)) return false;
  // This has to come before the goal check: an empty reward would leave the goal at 0, and an
  // unknown id could then pass with any progress found in the info.
  if (!reward)  // only the reward for the largest payment of the day isn't in a list
    return info.has("curMaxCharge") && request["awardType"] == 1 &&
           info["curMaxCharge"].toInt() >= info["chargeTaskProgress"].toInt();
  int64_t goal = 0;
  // If several of these fields are present, the last one sets the goal.
  for (const char* field : {"totalProgress", "buyTimes", "needCharge"})
    if (reward.has(field)) goal = reward[field].toInt();
  // The reward's own progress goes before the totals of the activity, and the first value that
  // isn't null decides alone, even if it is 0. If that is a totalCharge of 30 and needCharge is
  // 50, the claim is refused.
  for (const Value& progress : {reward["curProgress"], info["curTotalCharge"], info["totalCharge"],
                                info["totalBuyShopCount"], info["shopInfo"]["alreadyBuyCount"]})
    if (!progress.isNull()) return progress.toInt() >= goal;
  return true;
}

// Some rewards are doubled from a certain VIP level on.
Value itemsWithVipBonus(GameServer& game, const Value& reward) {
  // 0 means no doubling. With 3, a player at VIP level 3 gets counts of 5 and 10 as 10 and 20.
  const int64_t neededVipLevel = reward["awardDoubleVip"].toInt();
  const bool isDoubled =
      neededVipLevel > 0 && game.inventories[game.playerId()][idOf("VIP")] >= neededVipLevel;
  // Ids and counts must come from the same pair of fields. The result has the same two names in
  // both cases.
  const bool hasAwardFields = reward.has("awardGrowId");
  Value counts = Value::list();
  for (const Value& count : reward[hasAwardFields ? "awardGrowValue" : "growValue"])
    counts.push(count.toInt() * (isDoubled ? 2 : 1));
  return {{"growId", reward[hasAwardFields ? "awardGrowId" : "growId"]}, {"growValue", counts}};
}

Value claimListedReward(GameServer& game, const ListedRewards& listedRewards, const Value& request,
                        Value replies) {
  // A claim that canClaim accepts without a listed reward keeps its reply unchanged here.
  if (const Value reward = findListedReward(game, listedRewards, request).second)
    replies.at(replies.fields().front().name).merge(itemsWithVipBonus(game, reward));
  return replies;
}

// --- The sign-in for newcomers ---

Value newcomerSignInInfo(const GameServer& game) {
  return game.repliesFromFile("active_novice_sign_info")["ACTIVE_NOVICE_SIGN_INFO_ACKC"];
}

// Each day asks for a cannon level or a player level, and some missed days also for a VIP level.
// Returns 0 if the player can sign in for this day.
int signInRefusalCode(GameServer& game, const Value& info, const Value& day) {
  Inventory& inventory = game.inventories[game.playerId()];
  const auto lacksLevel = [&](const char* levelItem, const char* limitField) {
    return inventory[idOf(levelItem)] < day[limitField].toInt();
  };
  // If noviceSignDay is 4, day 2 is missed and also needs the VIP level, but day 4 isn't.
  const bool isMissed = day["dayId"].toInt() < info["noviceSignDay"].toInt();
  // The first match gives the code, so a day with state 2 gets 3 even if a level is too low too.
  // An id that isn't in the list leads to an empty record, which gets 4.
  return day["state"] == 2                                  ? 3
         : day["state"] != 1                                ? 4
         : lacksLevel("KVOR_GUN_LV", "cannonLevelLimit")    ? 5
         : lacksLevel("KVOR_PLAYER_LV", "playerLevelLimit") ? 6
         : isMissed && lacksLevel("VIP", "reissueSignVip")  ? 7
                                                            : 0;
}

Value fillSignInRedDot(GameServer& game, const Value&, Value replies) {
  constexpr int kSignInType = 207;
  const Value info = newcomerSignInInfo(game);
  // The sign-in uses the same check, so the dot appears only if at least one day would be
  // accepted.
  const bool canSignIn = std::ranges::any_of(
      info["signInfo"], [&](const Value& day) { return signInRefusalCode(game, info, day) == 0; });
  Value& entries = replies.at("ACTIVITY_NOVICE_INFO_ACKC").at("activityNoviceInfo");
  for (size_t i = 0; i < entries.size(); ++i)
    if (entries[i]["type"] == kSignInType) entries.at(i).set("redPoint", int(canSignIn));
  return replies;
}

Value signInNewcomer(GameServer& game, const Value& request, Value replies) {
  const Value info = newcomerSignInInfo(game), day = findReward(info["signInfo"], request["dayId"]);
  if (const int refusalCode = signInRefusalCode(game, info, day))
    return refusalReply(replies, refusalCode);
  // Recorded only after the check, so a refused day changes nothing. The 2 matches the state that
  // signInRefusalCode answers with 3.
  game.playerFacts.at("signed").set(request["dayId"].toText(), 2);
  replies.at("ACTIVE_NOVICE_SIGN_AWARD_ACKC").merge(itemsWithVipBonus(game, day));
  return replies;
}

}  // namespace

void addActivityRewardHandlers(GameServer& game) {
  addHandlers(game, {{"active_challenge_task_info", fillChallengeBonuses},
                     {"activity_novice_info", fillSignInRedDot},
                     {"active_novice_sign_award", signInNewcomer}});
  for (const ListedRewards& listedRewards : kListedRewards) {
    // The lambdas run after this function has returned. Their references stay valid because the
    // table is static, but the game must outlive its handlers.
    game.claimConditions[listedRewards.claimRequest] = [&](const Value& request) {
      return canClaim(game, listedRewards, request);
    };
    game.handlers[listedRewards.claimRequest] =
        game.withInventoryUpdate([&](const Value& request, Value replies) {
          return claimListedReward(game, listedRewards, request, std::move(replies));
        });
  }
}
