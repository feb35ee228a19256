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

constexpr int kRead = 1, kTaken = 2, kDeleted = 3;  // the state of a mail

// The mails that all players get, and those of the current player.
Value mailsOf(const GameServer& game) {
  const Value all = game.repliesFromFile("mail_info")["MAIL_INFO_ACKC"]["mails"];
  Value mails = Value::list();
  for (const Value& some : {all, game.facts["mails"]})
    for (Value mail : some) {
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
  const bool takes = request["operation"] == "getMailReward";
  const int state = takes ? kTaken : request["operation"] == "deleteMail" ? kDeleted : kRead;
  std::string won;
  for (const Value& mail : mailsOf(game)) {
    if (!request["mailId"].contains(mail["id"]) || mail["state"].toInt() >= state) continue;
    game.facts.at("mail").set(mail["id"].toText(), state);
    if (takes) won += (won.empty() ? "" : ";") + mail["mailReward"].toText();
  }
  if (won.empty()) return replies;
  Inventory& inventory = game.inventories[game.player()];
  give(inventory, won);
  reply.merge({{"gold", inventory[idOf("GOLD")]}, {"rewards", won}});
  return replies;
}

// Claims the reward of a task. With the id -1, of all completed tasks of a category.
Value takeTasks(GameServer& game, const std::string& tasks, const Value& request, Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value known = game.repliesFromFile(tasks);
  for (const Value& task : known.fields().front().value["taskInfo"]) {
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
    reply.set("curFlowerCoin", signs.toInt() + countOf(itemsOf(reply), kFlowerSign));
  return replies;
}

// Each task of the voyage also gives daily activity points.
Value takeSeaTasks(GameServer& game, const Value& request, Value replies) {
  constexpr int kPoints = 10;
  replies = takeTasks(game, "sea_task_info", request, std::move(replies));
  Value& reply = replies.at("SEA_TASK_REWARD_ACKC");
  if (!reply.has("taskIds"))
    return Value{{"SEA_TASK_REWARD_ACKC", {{"result", false}, {"msg", "当前没有可领取的奖励"}}}};
  for (const Value& id : reply["taskIds"]) reply.at("seaTaskUpdate").push({{"taskId", id}});
  const int64_t points =
      reply["seaDayActivity"].toInt() + kPoints * int64_t(reply["taskIds"].size());
  game.facts.at("today").set("seaActivity", points);
  reply.set("seaDayActivity", points);
  reply.erase("taskIds");
  return replies;
}

// Pages with rewards at certain scores. One request claims all that have been reached. The rewards
// are in lines: the first is free, the others have to be bought.
struct Tiers {
  const char *info, *award, *fact;
  int nothing;  // the code of the refusal if there is nothing to claim
};
const Tiers kTiers[] = {
    {"active_boss_task_info", "active_boss_task_akey_total_award", "boss", 2},
    {"active_flower_relation_info", "active_flower_relation_award", "hqqy", 2},
    {"active_new_exp_exchange_info", "active_new_exp_exchange_award", "newexp", 7},
    {"active_novice_exp_exchange_info", "active_novice_exp_exchange_award", "exp", 7},
    {"active_secret_order_medal_info", "active_secret_order_medal_award", "mlgx", 2},
    {"active_tiddler_task_info", "active_tiddler_award", "xyrlb", 2},
    {"active_warship_repair_info", "active_warship_repair_award", "zjxf", 2}};

Value takeTiers(GameServer& game, const Tiers& tiers, Value replies) {
  const Value known = game.repliesFromFile(tiers.info), &info = known.fields().front().value;
  const Value& lines = info["shopInfo"];
  Value& reply = replies.at(replies.fields().front().name);
  Value won;
  for (size_t line = 0; line < lines.size(); ++line) {
    if (line > 0 && !lines[line]["alreadyBuy"].toBool()) continue;
    for (const Value& award : lines[line]["awardItemInfo"]) {
      if (award["state"] != 1) continue;
      giveItems(game.inventories[game.player()], award, won);
      if (award.has("id")) reply.at("ids").push(award["id"]);
    }
    game.facts.at(tiers.fact).set(std::to_string(line), 2);
  }
  won ? reply.merge(won) : reply.set("resultId", tiers.nothing);
  return replies;
}

// Valid gift codes begin with FISH. Each can be used once.
Value useCode(GameServer& game, const Value& request, Value replies) {
  const std::string code = request["cdkeyId"].toText();
  Value& used = game.facts.at("usedCodes").at(code);
  const int refusal = !code.starts_with("FISH") ? 1 : used.toBool() ? 2 : 0;
  used = true;
  return refusal ? Value{{"CDKEY_ACKC", {{"result", refusal}}}} : replies;
}

// The gift for reaching a VIP level.
Value takeVipGift(GameServer& game, const Value& request, Value replies) {
  const std::string gift = lobbyRow("GameVip", "level", request["index"])["levelAward"].toText(),
                    taken = game.facts["vipAwards"].toText();
  if (gift.empty() || std::ranges::count(split(taken, ","), request["index"].toText()))
    return Value{{"VIP_AWARD_GET_ACKC", {{"result", false}}}};
  give(game.inventories[game.player()], gift);
  game.facts.set("vipAwards", (taken.empty() ? "" : taken + ",") + request["index"].toText());
  return replies;
}

// The relief fund for players without gold. VIP players get more.
Value relieve(GameServer& game, const Value&, Value replies) {
  Inventory& inventory = game.inventories[game.player()];
  int64_t& gold = inventory[idOf("GOLD")];
  const Value more = lobbyRow("GameVip", "level", inventory[idOf("VIP")])["goldnumber"];
  gold += more.toInt();
  replies.at("GET_RELIEF_FUND_ACKC").merge({{"addGold", more}, {"gold", gold}});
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
  constexpr int kDays[] = {3, 5, 7, 10, 15, 26};
  Value& record = replies.at("PLAYER_SIGN_SEACH_ACKC");
  if (!record["isSign"].toBool()) record.set("signDay", record["signDay"].toInt() % 7);
  for (size_t i = 0; i < std::size(kDays); ++i)
    if (record["monthSignDays"].toInt() < kDays[i]) record.at("signTotal").at(i).set("state", 0);
  return replies;
}

Value takeSignGift(GameServer& game, const Value& request, Value replies) {
  const Value known = showSigns(game, request, game.repliesFromFile("player_sign_seach")),
              gift = known["PLAYER_SIGN_SEACH_ACKC"]["signTotal"][request["id"].toInt() - 1];
  if (gift["state"] != 1) return Value{{"PLAYER_SIGN_TOTAL_REWARD_GET_ACKC", {{"result", false}}}};
  giveItems(game.inventories[game.player()], gift, replies.at("PLAYER_SIGN_TOTAL_REWARD_GET_ACKC"));
  game.facts.at("signGifts").set(request["id"].toText(), 2);
  return replies;
}

// Gives the reward of the day, and an additional one to VIP players.
Value signIn(GameServer& game, const Value& request, Value replies) {
  const Value known = showSigns(game, request, game.repliesFromFile("player_sign_seach")),
              record = known["PLAYER_SIGN_SEACH_ACKC"];
  if (record["isSign"].toBool()) return Value{{"PLAYER_SIGN_GET_ACKC", {{"result", false}}}};
  Inventory& inventory = game.inventories[game.player()];
  const int64_t day = record["signDay"].toInt(), level = inventory[idOf("VIP")];
  for (const Value& part : {record["signContinue"][day], record["signVipReward"][level - 1]})
    giveItems(inventory, part, replies.at("PLAYER_SIGN_GET_ACKC"));
  game.facts.at("today").set("isSign", true);
  game.facts.merge({{"signDay", day + 1}, {"signDays", record["monthSignDays"].toInt() + 1}});
  return replies;
}

}  // namespace

bool hasMail(const GameServer& game) {
  return std::ranges::any_of(mailsOf(game), [](const Value& mail) {
    return mail["state"].toInt() < (mail["type"] == 0 ? kRead : kTaken);
  });
}

Value newMail(GameServer& game, const char* title, const std::string& reward) {
  constexpr int kFirst = 1001;
  Value& mails = game.facts.at("mails");
  mails.push({{"id", kFirst + mails.size()},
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
                     {"player_sign_total_reward_get", takeSignGift},
                     {"red_packet_info", showRedPackets},
                     {"get_relief_fund", relieve},
                     {"cdkey", useCode},
                     {"vip_award_get", takeVipGift},
                     {"sea_task_reward", takeSeaTasks}});
  for (const std::string tasks :
       {"active_warship_task", "active_secret_order_task", "active_flower_sign_task"})
    game.handlers[tasks + "_award"] =
        game.withAccounting([&game, tasks](const Value& request, Value replies) {
          return takeTasks(game, tasks + "_info", request, std::move(replies));
        });
  for (const Tiers& tiers : kTiers)
    game.handlers[tiers.award] = game.withAccounting(
        [&](const Value&, Value replies) { return takeTiers(game, tiers, std::move(replies)); });
}
