#include "module/hall2/script/pb/MailMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/MailData.h"

namespace {

// All operations on mails are one message with an `operation`.
constexpr struct {
  const char *request, *operation;
} kOperations[] = {
    {"read_mail", "readMail"}, {"get_mail", "getMailReward"}, {"del_mail", "deleteMail"}};

}  // namespace

MailMsgManager::MailMsgManager() : BaseMsg("hall2/res/pb/PBMail.pb") {
  for (const auto& [request, operation] : kOperations) {
    addAlias(request, "operation_mail");
    setRequestBuilder(request, [operation](const Value& arguments) -> Value {
      if (arguments.has("mailId"))
        return {{"operation", operation}, {"mailId", arguments["mailId"]}};
      return {{"operation", "deleteAll"}};
    });
  }

  on("mail_info", [](const Value& reply) { data().mail.setMails(reply["mails"]); });
  on("new_mail_info", [](const Value& notice) { data().mail.handleNewMailMsg(notice["mails"]); });
  onWithDeferredAnswer("operation_mail", [this](const Value& reply) {
    // After a claim, `gold` is the player's new balance. Some servers send 0 instead of omitting
    // it.
    const bool isClaimed = reply["operation"] == "getMailReward" && reply["result"].toBool();
    if (const int64_t gold = reply["gold"].toInt(); isClaimed && gold > 0)
      data().player.setGold(gold);
    data().mail.handleOperationMailMsg(reply);
    mainController().dispatchGold(data().player.count(Grow::GOLD), data().player.getPlayerId());
    for (const auto& [request, operation] : kOperations)
      if (reply["operation"] == operation) answerCaller(request, reply);
  });
  onSuccess("fillin_realthing_mail_ship",
            [](const Value& reply) { data().mail.mailShipData(reply); });
}
