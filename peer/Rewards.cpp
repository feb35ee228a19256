#include "peer/Rewards.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "module/public/script/utils/Items.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "peer/GameServer.h"
#include "peer/PeerTables.h"
#include "peer/Trades.h"

namespace {

constexpr int kRead = 1, kClaimed = 2, kDeleted = 3;  // the state of a mail

// The mails that all players get, and those of the current player.
Value mailsOf(const GameServer& game) {
  const Value commonMails = game.repliesFromFile("mail_info")["MAIL_INFO_ACKC"]["mails"];
  Value mails = Value::list();
  for (const Value& mailList : {commonMails, game.facts["mails"]})
    for (Value mail : mailList) {
      mail.set("state", game.facts["mail"][mail["id"].toText()].toInt());
      if (mail["state"] != kDeleted) mails.push(mail);
    }
  return mails;
}

Value showMails(GameServer& game, const Value&, Value) {
  return Value{{"MAIL_INFO_ACKC", {{"mails", mailsOf(game)}}}};
}

Value openMails(GameServer& game, const Value& request, Value replies) {
  Value& reply = replies.at("OPERATION_MAIL_ACKC");
  const bool claimsReward = request["operation"] == "getMailReward";
  const int state = claimsReward                           ? kClaimed
                    : request["operation"] == "deleteMail" ? kDeleted
                                                           : kRead;
  std::string won;
  for (const Value& mail : mailsOf(game)) {
    if (!request["mailId"].contains(mail["id"]) || mail["state"].toInt() >= state) continue;
    game.facts.at("mail").set(mail["id"].toText(), state);
    if (claimsReward) won += (won.empty() ? "" : ";") + mail["mailReward"].toText();
  }
  if (won.empty()) return replies;
  Inventory& inventory = game.inventories[game.player()];
  give(inventory, won);
  reply.merge({{"gold", inventory[idOf("GOLD")]}, {"rewards", won}});
  return replies;
}

// Claims the reward of a task. With the id -1, of all completed tasks of a category.
Value claimTasks(GameServer& game, const std::string& tasks, const Value& request, Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value infoReplies = game.repliesFromFile(tasks);
  for (const Value& task : infoReplies.fields().front().value["taskInfo"]) {
    const bool isRequested = request["taskId"] == -1 ? task["category"] == request["category"]
                                                     : task["taskId"] == request["taskId"];
    if (!isRequested || !task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    game.facts.at("tasks").set(task["taskId"].toText(), true);
    reply.at("taskIds").push(task["taskId"]);
    giveItems(game.inventories[game.player()], task, reply);
  }
  if (!reply.has("taskIds")) reply.set("resultId", 5);
  constexpr int kFlowerSign = 1001974;
  if (const Value signs = reply["curFlowerCoin"])
    reply.set("curFlowerCoin", signs.toInt() + amountOf(itemsOf(reply), kFlowerSign));
  return replies;
}

// Each task of the voyage also gives daily activity points.
Value claimSeaTasks(GameServer& game, const Value& request, Value replies) {
  constexpr int kPointsPerTask = 10;
  replies = claimTasks(game, "sea_task_info", request, std::move(replies));
  Value& reply = replies.at("SEA_TASK_REWARD_ACKC");
  if (!reply.has("taskIds"))
    return Value{{"SEA_TASK_REWARD_ACKC", {{"result", false}, {"msg", "当前没有可领取的奖励"}}}};
  for (const Value& id : reply["taskIds"]) reply.at("seaTaskUpdate").push({{"taskId", id}});
  const int64_t points =
      reply["seaDayActivity"].toInt() + kPointsPerTask * int64_t(reply["taskIds"].size());
  game.facts.at("today").set("seaActivity", points);
  reply.set("seaDayActivity", points);
  reply.erase("taskIds");
  return replies;
}

// Pages with rewards at certain scores. One request claims all that have been reached. The rewards
// are in rows: the first is free, the others have to be bought.
struct Tiers {
  const char *info, *award, *fact;
  int nothingCode;  // the code of the refusal if there is nothing to claim
};
const Tiers kTiers[] = {
    {"active_boss_task_info", "active_boss_task_akey_total_award", "boss", 2},
    {"active_flower_relation_info", "active_flower_relation_award", "hqqy", 2},
    {"active_new_exp_exchange_info", "active_new_exp_exchange_award", "newexp", 7},
    {"active_novice_exp_exchange_info", "active_novice_exp_exchange_award", "exp", 7},
    {"active_secret_order_medal_info", "active_secret_order_medal_award", "mlgx", 2},
    {"active_tiddler_task_info", "active_tiddler_award", "xyrlb", 2},
    {"active_warship_repair_info", "active_warship_repair_award", "zjxf", 2}};

Value claimTiers(GameServer& game, const Tiers& tiers, Value replies) {
  const Value infoReplies = game.repliesFromFile(tiers.info),
              &info = infoReplies.fields().front().value;
  const Value& rows = info["shopInfo"];
  Value& reply = replies.at(replies.fields().front().name);
  Value won;
  for (size_t row = 0; row < rows.size(); ++row) {
    if (row > 0 && !rows[row]["alreadyBuy"].toBool()) continue;
    for (const Value& award : rows[row]["awardItemInfo"]) {
      if (award["state"] != 1) continue;
      giveItems(game.inventories[game.player()], award, won);
      if (award.has("id")) reply.at("ids").push(award["id"]);
    }
    game.facts.at(tiers.fact).set(std::to_string(row), 2);
  }
  won ? reply.merge(won) : reply.set("resultId", tiers.nothingCode);
  return replies;
}

// Valid gift codes begin with FISH. Each can be used once.
Value useCode(GameServer& game, const Value& request, Value replies) {
  const std::string code = request["cdkeyId"].toText();
  Value& isUsed = game.facts.at("usedCodes").at(code);
  const int refusal = !code.starts_with("FISH") ? 1 : isUsed.toBool() ? 2 : 0;
  isUsed = true;
  return refusal ? Value{{"CDKEY_ACKC", {{"result", refusal}}}} : replies;
}

// The gift for reaching a VIP level.
Value claimVipGift(GameServer& game, const Value& request, Value replies) {
  const std::string gift = lobbyRow("GameVip", "level", request["index"])["levelAward"].toText(),
                    taken = game.facts["vipAwards"].toText();
  if (gift.empty() || std::ranges::count(split(taken, ","), request["index"].toText()))
    return Value{{"VIP_AWARD_GET_ACKC", {{"result", false}}}};
  give(game.inventories[game.player()], gift);
  game.facts.set("vipAwards", (taken.empty() ? "" : taken + ",") + request["index"].toText());
  return replies;
}

// The relief fund for players without gold. VIP players get more.
Value claimReliefFund(GameServer& game, const Value&, Value replies) {
  Inventory& inventory = game.inventories[game.player()];
  int64_t& gold = inventory[idOf("GOLD")];
  const Value amount = lobbyRow("GameVip", "level", inventory[idOf("VIP")])["goldnumber"];
  gold += amount.toInt();
  replies.at("GET_RELIEF_FUND_ACKC").merge({{"addGold", amount}, {"gold", gold}});
  return replies;
}

// Red packets are available in a player's first week.
Value showRedPackets(GameServer& game, const Value&, Value replies) {
  replies.at("RED_PACKET_INFO_ACKC")
      .set("expiredDate",
           VQTimeUtil::formatDateString(game.facts["since"].toInt() / 1000 + 7 * kSecondsPerDay));
  return replies;
}

// After seven sign-ins, the next one counts as the first again. Each monthly gift needs a certain
// number of sign-ins.
Value showSigns(GameServer&, const Value&, Value replies) {
  constexpr int kGiftDays[] = {3, 5, 7, 10, 15, 26};
  Value& record = replies.at("PLAYER_SIGN_SEACH_ACKC");
  if (!record["isSign"].toBool()) record.set("signDay", record["signDay"].toInt() % 7);
  for (size_t i = 0; i < std::size(kGiftDays); ++i)
    if (record["monthSignDays"].toInt() < kGiftDays[i])
      record.at("signTotal").at(i).set("state", 0);
  return replies;
}

Value claimSignGift(GameServer& game, const Value& request, Value replies) {
  const Value infoReplies = showSigns(game, request, game.repliesFromFile("player_sign_seach")),
              gift = infoReplies["PLAYER_SIGN_SEACH_ACKC"]["signTotal"][request["id"].toInt() - 1];
  if (gift["state"] != 1) return Value{{"PLAYER_SIGN_TOTAL_REWARD_GET_ACKC", {{"result", false}}}};
  giveItems(game.inventories[game.player()], gift, replies.at("PLAYER_SIGN_TOTAL_REWARD_GET_ACKC"));
  game.facts.at("signGifts").set(request["id"].toText(), 2);
  return replies;
}

// Gives the reward of the day, and an additional one to VIP players.
Value signIn(GameServer& game, const Value& request, Value replies) {
  const Value infoReplies = showSigns(game, request, game.repliesFromFile("player_sign_seach")),
              record = infoReplies["PLAYER_SIGN_SEACH_ACKC"];
  if (record["isSign"].toBool()) return Value{{"PLAYER_SIGN_GET_ACKC", {{"result", false}}}};
  Inventory& inventory = game.inventories[game.player()];
  const int64_t day = record["signDay"].toInt(), level = inventory[idOf("VIP")];
  for (const Value& reward : {record["signContinue"][day], record["signVipReward"][level - 1]})
    giveItems(inventory, reward, replies.at("PLAYER_SIGN_GET_ACKC"));
  game.facts.at("today").set("isSign", true);
  game.facts.merge({{"signDay", day + 1}, {"signDays", record["monthSignDays"].toInt() + 1}});
  return replies;
}

}  // namespace

bool hasMail(const GameServer& game) {
  return std::ranges::any_of(mailsOf(game), [](const Value& mail) {
    return mail["state"].toInt() < (mail["type"] == 0 ? kRead : kClaimed);
  });
}

Value newMail(GameServer& game, const char* title, const std::string& reward) {
  constexpr int kFirstMailId = 1001;
  Value& mails = game.facts.at("mails");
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

void addRewards(GameServer& game) {
  addHandlers(game, {{"mail_info", showMails},
                     {"operation_mail", openMails},
                     {"player_sign_seach", showSigns},
                     {"player_sign_get", signIn},
                     {"player_sign_total_reward_get", claimSignGift},
                     {"red_packet_info", showRedPackets},
                     {"get_relief_fund", claimReliefFund},
                     {"cdkey", useCode},
                     {"vip_award_get", claimVipGift},
                     {"sea_task_reward", claimSeaTasks}});
  for (const std::string tasks :
       {"active_warship_task", "active_secret_order_task", "active_flower_sign_task"})
    game.handlers[tasks + "_award"] =
        game.withAccounting([&game, tasks](const Value& request, Value replies) {
          return claimTasks(game, tasks + "_info", request, std::move(replies));
        });
  for (const Tiers& tiers : kTiers)
    game.handlers[tiers.award] = game.withAccounting(
        [&](const Value&, Value replies) { return claimTiers(game, tiers, std::move(replies)); });
}
