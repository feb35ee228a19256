#include "peer/Rewards.h"

#include "peer/GameServer.h"
#include "peer/PeerTables.h"
#include "peer/Trades.h"

namespace {

Value openMails(GameServer& game, const Value& request, Value replies) {
  Value& reply = replies.at("OPERATION_MAIL_ACKC");
  const bool takes = request["operation"] == "getMailReward";
  const Value known = game.answersTo("mail_info");
  std::string won;
  for (const Value& mail : known["MAIL_INFO_ACKC"]["mails"])
    if (takes && mail["state"] != 2 && request["mailId"].contains(mail["id"]))
      won += (won.empty() ? "" : ";") + mail["mailReward"].toText();
  if (takes)
    for (const Value& id : request["mailId"]) game.facts.at("mail").set(id.toText(), 2);
  if (won.empty()) return replies;
  Counts& purse = game.purses[game.player()];
  give(purse, won);
  reply.merge({{"gold", purse[idOf("GOLD")]}, {"rewards", won}});
  return replies;
}

// One task, or with -1 all of a category that are done.
Value takeTasks(GameServer& game, const std::string& tasks, const Value& request, Value replies) {
  Value& reply = replies.at(replies.fields().front().name);
  const Value known = game.answersTo(tasks);
  for (const Value& task : known.fields().front().value["taskInfo"]) {
    const bool isAsked = request["taskId"] == -1 ? task["category"] == request["category"]
                                                 : task["taskId"] == request["taskId"];
    if (!isAsked || !task["isComplete"].toBool() || task["alreadyGetAward"].toBool()) continue;
    game.facts.at("tasks").set(task["taskId"].toText(), true);
    reply.at("taskIds").push(task["taskId"]);
    for (const char* list : {"growId", "growValue"})
      for (const Value& item : task[list]) reply.at(list).push(item);
  }
  if (!reply.has("taskIds")) reply.set("resultId", 5);
  return replies;
}

// Codes begin with FISH, and serve once.
Value useCode(GameServer& game, const Value& request, Value replies) {
  const std::string code = request["cdkeyId"].toText();
  Value& used = game.facts.at("usedCodes").at(code);
  const int refusal = !code.starts_with("FISH") ? 1 : used.toBool() ? 2 : 0;
  used = true;
  return refusal ? Value{{"CDKEY_ACKC", {{"result", refusal}}}} : replies;
}

// The gift of a member's level.
Value takeVipGift(GameServer& game, const Value& request, Value replies) {
  const std::string gift = lobbyRow("GameVip", "level", request["index"])["levelAward"].toText(),
                    taken = game.filled("$vipAwards|1").toText();
  if (gift.empty()) return Value{{"VIP_AWARD_GET_ACKC", {{"result", false}}}};
  give(game.purses[game.player()], gift);
  game.facts.set("vipAwards", taken + "," + request["index"].toText());
  return replies;
}

}  // namespace

void addRewards(GameServer& game) {
  addCounted(game,
             {{"operation_mail", openMails}, {"cdkey", useCode}, {"vip_award_get", takeVipGift}});
  for (const std::string tasks : {"active_warship_task", "active_secret_order_task"})
    game.rules[tasks + "_award"] =
        game.counting([&game, tasks](const Value& request, Value replies) {
          return takeTasks(game, tasks + "_info", request, std::move(replies));
        });
}
