/*
 * Gives players what they have earned or been sent: mails, task and score rewards, timed gifts,
 * gift codes, VIP gifts, relief gold and sign-in gifts. Most handlers follow one path: they read
 * an info reply, check in it or in playerFacts whether the reward is due, record the claim, and
 * add the items to the inventory and the reply. Info and claim handlers share their state
 * calculation, such as fillTierStates and fillSignInInfo, so that a page shows just what a claim
 * accepts. Other code uses addMail to send items, and hasNewMail, hasSeaTaskReward and
 * announceRewards to tell the player about news.
 */
#include "peer/lobby/Rewards.h"

#include <algorithm>
#include <ctime>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "peer/lobby/Trades.h"
#include "peer/server/GameServer.h"
#include "peer/server/PeerTables.h"

// Handlers get the replies from the request's file, complete them and return them.
namespace {

// The order of the values matters: a mail's state only rises, and comparisons such as "less than
// claimed" rely on it. An unread mail is below kRead.
constexpr int kRead = 1, kClaimed = 2, kDeleted = 3;  // the state of a mail

// The mails that all players get, and those of the current player.
Value mailsOf(const GameServer& game) {
  const Value commonMails = game.repliesFromFile("mail_info")["MAIL_INFO_ACKC"]["mails"];
  Value mails = Value::list();
  for (const Value& mailList : {commonMails, game.playerFacts["mails"]})
    for (Value mail : mailList) {
      // States are stored by mail id, apart from the mails. Common and personal mails share this
      // record, so their ids must not overlap.
      mail.set("state", game.playerFacts["mail"][mail["id"].toText()].toInt());
      if (mail["state"] != kDeleted) mails.push(mail);
    }
  return mails;
}

// Builds the whole reply anew, because mailsOf already includes the mails from the file.
Value listMails(GameServer& game, const Value&, Value) {
  return Value{{"MAIL_INFO_ACKC", {{"mails", mailsOf(game)}}}};
}

// Marks the requested mails as read, claimed or deleted, and collects their rewards if they are
// claimed. An operation with an unknown name counts as reading.
Value handleMailOperation(GameServer& game, const Value& request, Value replies) {
  Value& reply = replies.at("OPERATION_MAIL_ACKC");
  const bool claimsReward = request["operation"] == "getMailReward";
  const int state = claimsReward                           ? kClaimed
                    : request["operation"] == "deleteMail" ? kDeleted
                                                           : kRead;
  std::string rewards;
  for (const Value& mail : mailsOf(game)) {
    // Skips mails that are already as far or further. So a reward can't be claimed twice, and
    // reading a claimed mail doesn't make it claimable again.
    if (!request["mailId"].contains(mail["id"]) || mail["state"].toInt() >= state) continue;
    game.playerFacts.at("mail").set(mail["id"].toText(), state);
    // Joins the rewards with semicolons, so that one call of give can add them all.
    if (claimsReward) rewards += (rewards.empty() ? "" : ";") + mail["mailReward"].toText();
  }
  // Reading and deleting end here, as does a claim that found nothing new.
  if (rewards.empty()) return replies;
  Inventory& inventory = game.inventories[game.playerId()];
  give(inventory, rewards);
  // The gold is read after the rewards were added, so it is the new total.
  reply.merge({{"gold", inventory[idOf("GOLD")]}, {"rewards", rewards}});
  return replies;
}

// Claims the reward of a task. With the id -1, of all completed tasks of a category.
Value claimTaskRewards(GameServer& game, const std::string& infoRequest, const Value& request,
                       Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value infoReplies = game.repliesFromFile(infoRequest);
  for (const Value& task : infoReplies.fields().front().value["taskInfo"]) {
    const bool isRequested = request["taskId"] == -1 ? task["category"] == request["category"]
                                                     : task["taskId"] == request["taskId"];
    // Leaves out tasks that are unfinished or already rewarded. With the id -1 this filters the
    // whole category.
    if (!isRequested || !task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    game.playerFacts.at("tasks").set(task["taskId"].toText(), true);
    reply.at("taskIds").push(task["taskId"]);
    giveItemsOfRecord(game.inventories[game.playerId()], task, reply);
  }
  // A reply without taskIds means that no task was rewarded. claimSeaTaskRewards relies on this
  // too.
  if (!reply.has("taskIds")) reply.set("resultId", 5);  // nothing to claim
  constexpr int kFlowerSignId = 1001974;
  // The reply's balance doesn't include the flower signs just won, so they are added: 20 and a
  // reward of 5 make 25.
  if (const Value flowerSigns = reply["curFlowerCoin"])
    reply.set("curFlowerCoin", flowerSigns.toInt() + amountOf(itemsOf(reply), kFlowerSignId));
  return replies;
}

// Each task of the voyage also gives daily activity points and a card for the card draw.
Value claimSeaTaskRewards(GameServer& game, const Value& request, Value replies) {
  constexpr int kPointsPerTask = 30;  // so that five daily tasks open the last chest
  // The reference to the reply must be taken after this line, since the replies are moved away and
  // replaced here.
  replies = claimTaskRewards(game, "sea_task_info", request, std::move(replies));
  Value& reply = replies.at("SEA_TASK_REWARD_ACKC");
  if (!reply.has("taskIds"))
    return Value{{"SEA_TASK_REWARD_ACKC", {{"result", false}, {"msg", "当前没有可领取的奖励"}}}};
  for (const Value& id : reply["taskIds"]) reply.at("seaTaskUpdate").push({{"taskId", id}});
  // Two tasks claimed at 60 points give 60 + 30 * 2 = 120 points, and two cards.
  const auto taskCount = int64_t(reply["taskIds"].size()),
             activityPoints = reply["seaDayActivity"].toInt() + kPointsPerTask * taskCount;
  // The card lottery in Draws.cpp takes its price from this fact.
  Value& drawCards = game.playerFacts.at("drawCards");
  drawCards = drawCards.toInt() + taskCount;
  game.playerFacts.at("today").set("seaActivity", activityPoints);
  reply.set("seaDayActivity", activityPoints);
  // The ids were needed for the count and are now in seaTaskUpdate, so the plain list is dropped.
  reply.erase("taskIds");
  return replies;
}

// Pages with rewards at certain scores. One request claims all that have been reached. The rewards
// are in rows: the first is free, the others have to be bought.
struct TierPage {
  // The points and goals are fields of the info reply. The goal at an index belongs to the reward
  // at the same index of each row.
  const char *infoRequest, *claimRequest, *pointsField, *goalsField;
  int noRewardCode;  // the code of the refusal if there is nothing to claim
};
const TierPage kTierPages[] = {
    {"active_boss_task_info", "active_boss_task_akey_total_award", "bossTotalScore",
     "totalScoreItems", 2},
    {"active_flower_relation_info", "active_flower_relation_award", "curRelationCoin", "valueItems",
     2},
    {"active_new_exp_exchange_info", "active_new_exp_exchange_award", "curExp", "expItems", 7},
    {"active_novice_exp_exchange_info", "active_novice_exp_exchange_award", "curExp", "expItems",
     7},
    {"active_secret_order_medal_info", "active_secret_order_medal_award", "curSecretOrder",
     "secretOrderItems", 2},
    {"active_tiddler_task_info", "active_tiddler_award", "curProgress", "valueItems", 2},
    {"active_warship_repair_info", "active_warship_repair_award", "curPartCoin", "valueItems", 2}};

constexpr int kNotReached = 0, kClaimable = 1, kAlreadyClaimed = 2;  // the state of a reward

// Sets the state of each reward. Since a claim gives all that have been reached, the server only
// stores how many rewards of a row were claimed.
Value fillTierStates(const GameServer& game, const TierPage& page, Value replies) {
  Value& info = replies.at(replies.fields().front().name);
  // Claims are counted for each page and, within it, for each row, because a row bought later
  // still has all its rewards to give.
  const Value claimedCounts = game.playerFacts["claimedTiers"][page.infoRequest],
              points = info[page.pointsField], goals = info[page.goalsField];
  for (size_t row = 0; row < info["shopInfo"].size(); ++row) {
    Value& rewards = info.at("shopInfo").at(row).at("awardItemInfo");
    // With goals of 10, 20 and 30, 25 points and one claimed reward, the states are 2, 1 and 0. A
    // count can only stand for the first rewards of a row, so the goals must rise along it.
    for (size_t i = 0; i < rewards.size(); ++i)
      rewards.at(i).set("state", int64_t(i) < claimedCounts[std::to_string(row)].toInt()
                                     ? kAlreadyClaimed
                                 : points.toInt() >= goals[i].toInt() ? kClaimable
                                                                      : kNotReached);
  }
  return replies;
}

// Works out the states as the info handler does, then gives every claimable reward of the rows
// that are open to the player.
Value claimTierRewards(GameServer& game, const TierPage& page, Value replies) {
  const Value infoReplies = fillTierStates(game, page, game.repliesFromFile(page.infoRequest));
  const Value& rows = infoReplies.fields().front().value["shopInfo"];
  Value& reply = replies.at(replies.fields().front().name);
  Value claimedItems;
  for (size_t rowIndex = 0; rowIndex < rows.size(); ++rowIndex) {
    // The first row is free and needs no purchase.
    if (rowIndex > 0 && !rows[rowIndex]["alreadyBuy"].toBool()) continue;
    for (const Value& award : rows[rowIndex]["awardItemInfo"]) {
      if (award["state"] != kClaimable) continue;
      giveItemsOfRecord(game.inventories[game.playerId()], award, claimedItems);
      if (award.has("id")) reply.at("ids").push(award["id"]);
      // Counts each reward singly, so that the next call of fillTierStates shows exactly these as
      // claimed.
      countUp(game.playerFacts.at("claimedTiers"), page.infoRequest, rowIndex);
    }
  }
  // The collected items are still null if no reward was claimable, and the reply then gets the
  // page's refusal code.
  claimedItems ? reply.merge(claimedItems) : reply.set("resultId", page.noRewardCode);
  return replies;
}

// The timed gift can be claimed twice a day, once in each period. Returns the hour at which the
// current period began: 12 or 19, or 0 if there is none. VQTimeUtil has no clock here.
int timedGiftPeriod() {
  const time_t now = wallMillis() / 1000;
  const int hour = std::localtime(&now)->tm_hour;
  // Each period lasts two hours in the server's local time: 13:59 still gives 12, while 14:00
  // gives 0.
  return hour == 12 || hour == 13 ? 12 : hour == 19 || hour == 20 ? 19 : 0;
}

Value fillTimedGiftInfo(GameServer& game, const Value&, Value replies) {
  const int period = timedGiftPeriod();
  // Replaces the reply from the file completely. The status tells whether the gift of the current
  // period has been claimed.
  replies.at("HALL_DATEGIFT_SEACH_ACKC") = {
      {"open", int(period != 0)},
      {"status", game.playerFacts["today"]["timedGifts"][std::to_string(period)].toBool()}};
  return replies;
}
Value claimTimedGift(GameServer& game, const Value&, Value replies) {
  const int period = timedGiftPeriod();
  // The claim is stored under the hour of its period, so the gift at 12 doesn't block the one at
  // 19.
  Value& isClaimed = game.playerFacts.at("today").at("timedGifts").at(std::to_string(period));
  if (isClaimed.toBool() || !period)
    return Value{{"HALL_DATEGIFT_GET_ACKC", {{"result", false}, {"msg", "当前没有可领取的奖励"}}}};
  isClaimed = true;
  // The amount comes from the reply in the file, so the player gets what the reply shows.
  addItem(game.inventories[game.playerId()], idOf("GOLD"),
          replies["HALL_DATEGIFT_GET_ACKC"]["gold"].toInt());
  return replies;
}

// Valid gift codes begin with FISH. Each can be used once.
Value useGiftCode(GameServer& game, const Value& request, Value replies) {
  const std::string code = request["cdkeyId"].toText();
  Value& isUsed = game.playerFacts.at("usedCodes").at(code);
  // Must be worked out before the next line marks the code as used, or each valid code would be
  // refused at its first use.
  const int refusalCode = !code.starts_with("FISH") ? 1 : isUsed.toBool() ? 2 : 0;
  isUsed = true;
  return refusalCode ? Value{{"CDKEY_ACKC", {{"result", refusalCode}}}} : replies;
}

// The gift for reaching a VIP level.
Value claimVipGift(GameServer& game, const Value& request, Value replies) {
  const std::string giftItems =
                        lobbyRow("GameVip", "level", request["index"])["levelAward"].toText(),
                    claimedLevels = game.playerFacts["vipAwards"].toText();
  // The claimed levels are a text such as "1,12". Splitting it compares whole entries, so level 2
  // isn't found in "12".
  if (giftItems.empty() || std::ranges::count(split(claimedLevels, ","), request["index"].toText()))
    return Value{{"VIP_AWARD_GET_ACKC", {{"result", false}}}};
  give(game.inventories[game.playerId()], giftItems);
  // Appends the level: "1,3" becomes "1,3,5". The comma is left out for the first one.
  game.playerFacts.set(
      "vipAwards", (claimedLevels.empty() ? "" : claimedLevels + ",") + request["index"].toText());
  return replies;
}

// The relief fund for players without gold. VIP players get more.
Value claimReliefFund(GameServer& game, const Value&, Value replies) {
  Inventory& inventory = game.inventories[game.playerId()];
  // A reference, so that the sum below is stored in the inventory and the reply gets the new
  // total.
  int64_t& gold = inventory[idOf("GOLD")];
  const Value amount = lobbyRow("GameVip", "level", inventory[idOf("VIP")])["goldnumber"];
  gold += amount.toInt();
  replies.at("GET_RELIEF_FUND_ACKC").merge({{"addGold", amount}, {"gold", gold}});
  return replies;
}

// Red packets are available in a player's first week.
Value fillRedPacketInfo(GameServer& game, const Value&, Value replies) {
  // The start is stored in milliseconds, but the date function takes seconds.
  replies.at("RED_PACKET_INFO_ACKC")
      .set("expiredDate", VQTimeUtil::formatDateString(game.playerFacts["since"].toInt() / 1000 +
                                                       7 * kSecondsPerDay));
  return replies;
}

// After seven sign-ins, the next one counts as the first again. Each monthly gift needs a certain
// number of sign-ins.
Value fillSignInInfo(GameServer&, const Value&, Value replies) {
  constexpr int kGiftDays[] = {3, 5, 7, 10, 15, 26};
  Value& signInInfo = replies.at("PLAYER_SIGN_SEACH_ACKC");
  // Before the day's sign-in, 7 becomes 0 and a new week starts. Afterwards the day stays 7, so
  // the finished week is still shown as full.
  if (!signInInfo["isSign"].toBool()) signInInfo.set("signDay", signInInfo["signDay"].toInt() % 7);
  // Closes the gifts that are out of reach. With 8 sign-ins, those for 3, 5 and 7 days keep their
  // state and the other three get 0.
  for (size_t i = 0; i < std::size(kGiftDays); ++i)
    if (signInInfo["monthSignDays"].toInt() < kGiftDays[i])
      signInInfo.at("signTotal").at(i).set("state", 0);
  return replies;
}

Value claimSignInGift(GameServer& game, const Value& request, Value replies) {
  // Gets the states through fillSignInInfo, so a gift that is out of reach has the state 0 and is
  // refused. The ids begin at 1, the list at 0.
  const Value infoReplies =
                  fillSignInInfo(game, request, game.repliesFromFile("player_sign_seach")),
              gift = infoReplies["PLAYER_SIGN_SEACH_ACKC"]["signTotal"][request["id"].toInt() - 1];
  if (gift["state"] != 1) return Value{{"PLAYER_SIGN_TOTAL_REWARD_GET_ACKC", {{"result", false}}}};
  giveItemsOfRecord(game.inventories[game.playerId()], gift,
                    replies.at("PLAYER_SIGN_TOTAL_REWARD_GET_ACKC"));
  // Stores the state for a claimed gift. Only gifts with the state 1 can be claimed.
  game.playerFacts.at("signGifts").set(request["id"].toText(), 2);
  return replies;
}

// Gives the reward of the day, and an additional one to VIP players.
Value signIn(GameServer& game, const Value& request, Value replies) {
  const Value infoReplies =
                  fillSignInInfo(game, request, game.repliesFromFile("player_sign_seach")),
              signInInfo = infoReplies["PLAYER_SIGN_SEACH_ACKC"];
  if (signInInfo["isSign"].toBool()) return Value{{"PLAYER_SIGN_GET_ACKC", {{"result", false}}}};
  Inventory& inventory = game.inventories[game.playerId()];
  // The day counts from 0 and is the index of the reward, so it has to be the one that
  // fillSignInInfo has already wrapped.
  const int64_t day = signInInfo["signDay"].toInt(), vipLevel = inventory[idOf("VIP")];
  for (const Value& reward :
       {signInInfo["signContinue"][day], signInInfo["signVipReward"][vipLevel - 1]})
    giveItemsOfRecord(inventory, reward, replies.at("PLAYER_SIGN_GET_ACKC"));
  game.playerFacts.at("today").set("isSign", true);
  countUp(game.playerFacts, "counts", "signIn");
  // Saves the day after the wrap: the seventh sign-in has the day 6 and stores 7, which becomes 0
  // before the next one.
  game.playerFacts.merge(
      {{"signDay", day + 1}, {"signDays", signInInfo["monthSignDays"].toInt() + 1}});
  return replies;
}

}  // namespace

bool hasSeaTaskReward(const GameServer& game) {
  const Value info = game.repliesFromFile("sea_task_info")["SEA_TASK_INFO_ACKC"];
  return std::ranges::any_of(info["taskInfo"], [](const Value& task) {
    return task["isComplete"].toBool() && !task["alreadyGetAward"].toBool();
  });
}

// Adds a notice to the replies for what has changed since the last call. The last known situation
// is kept in playerFacts.
void announceRewards(GameServer& game, Value& replies) {
  // The old values are copied before the next line overwrites them.
  const Value previous = game.playerFacts["announced"],
              current{{"giftPeriod", timedGiftPeriod()}, {"seaTask", hasSeaTaskReward(game)}};
  game.playerFacts.set("announced", current);
  // Sent at the beginning and the end of a period, since both change the hour. The notice for
  // tasks comes only when a first reward becomes available, not when the last is claimed.
  if (current["giftPeriod"].toInt() != previous["giftPeriod"].toInt())
    replies.set("HALL_GAME_DATE_UPDATE_ACKC", Value::record());
  if (current["seaTask"].toBool() && !previous["seaTask"].toBool())
    replies.set("SEA_TASK_RED_POINT_ACKC", Value::record());
}

bool hasNewMail(const GameServer& game) {
  return std::ranges::any_of(mailsOf(game), [](const Value& mail) {
    // Mails of type 0 stop being new once they are read, others only when their reward is claimed.
    return mail["state"].toInt() < (mail["type"] == 0 ? kRead : kClaimed);
  });
}

// Stores a mail with a reward for the player and returns the notice with this one mail, which the
// caller puts into its replies.
Value addMail(GameServer& game, const char* title, const std::string& reward) {
  constexpr int kFirstMailId = 1001;
  Value& mails = game.playerFacts.at("mails");
  // The ids continue from the length of the list, so the third mail gets 1003. Mails must
  // therefore never be removed from it, and deleting one only sets its state.
  mails.push({{"id", kFirstMailId + mails.size()},
              {"kind", 0},
              {"type", 1},
              {"createTime", wallMillis()},
              {"endTime", wallMillis() + 7 * kMillisPerDay},
              {"title1", title},
              {"title2", title},
              {"content", "感谢您的支持，请收下这份礼物。"},
              {"mailReward", reward}});
  return {{"mails", Value::list({mails[mails.size() - 1]})}};
}

void addRewardHandlers(GameServer& game) {
  addHandlers(game, {{"mail_info", listMails},
                     {"operation_mail", handleMailOperation},
                     {"player_sign_seach", fillSignInInfo},
                     {"player_sign_get", signIn},
                     {"player_sign_total_reward_get", claimSignInGift},
                     {"red_packet_info", fillRedPacketInfo},
                     {"get_relief_fund", claimReliefFund},
                     {"hall_dategift_seach", fillTimedGiftInfo},
                     {"hall_dategift_get", claimTimedGift},
                     {"cdkey", useGiftCode},
                     {"vip_award_get", claimVipGift},
                     {"sea_task_reward", claimSeaTaskRewards}});
  // The prefix is captured by value because the loop variable is gone when a request arrives.
  for (const std::string requestPrefix :
       {"active_warship_task", "active_secret_order_task", "active_flower_sign_task"})
    game.handlers[requestPrefix + "_award"] =
        game.withInventoryUpdate([&game, requestPrefix](const Value& request, Value replies) {
          return claimTaskRewards(game, requestPrefix + "_info", request, std::move(replies));
        });
  for (const TierPage& page : kTierPages) {
    // Showing a page changes no items, so only the claim below is wrapped in an inventory update.
    // Both keep a reference to the row, which works because kTierPages lives as long as the
    // program.
    game.handlers[page.infoRequest] = [&](const Value&, Value replies) {
      return fillTierStates(game, page, std::move(replies));
    };
    game.handlers[page.claimRequest] = game.withInventoryUpdate([&](const Value&, Value replies) {
      return claimTierRewards(game, page, std::move(replies));
    });
  }
}
