#include "module/hall2/script/pb/ChatMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/utils/ChatLine.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

void receiveLine(const Value& line) {
  // Messages from other players have no result.
  if (!line["result"].toBool() && !line["msg"].toText().empty()) {
    if (line["msg"] == "金币不足") return ChatData::showTips();
    return newTip(line["msg"].toText());
  }
  // The gold that is left after throwing something. Phrases and expressions cost nothing.
  if (line.has("gold") && line["faceId"].toInt() < kPhrase) {
    const int64_t gold = line["gold"].toInt(), player = line["playerId"].toInt();
    if (player == data().player.getPlayerId()) data().player.setGold(gold);
    mainController().dispatchGold(gold, player);
  }
  data().chat.broadcast(Value::list({line}));
}

}  // namespace

ChatMsgManager::ChatMsgManager() : BaseMsg("hall2/res/pb/PBChat.pb") {
  on("chat_face", receiveLine);
  on("broadcast", [](const Value& push) { data().chat.broadcast(push["broadcastList"]); });
}
