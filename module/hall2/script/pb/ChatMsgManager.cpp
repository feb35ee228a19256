/*
 * Sorts incoming chat: refusals become a tip, other messages go into the chat data, and a throw
 * also updates gold. Single messages and broadcast lists end in the same store.
 */
#include "module/hall2/script/pb/ChatMsgManager.h"

#include "module/game/controller/MainController.h"
#include "module/hall2/script/component/ChatLine.h"
#include "module/hall2/script/data/ChatData.h"
#include "module/hall2/script/data/Data.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

// A refusal needs both a false or absent result and a text. It returns early and is not stored as
// chat.
void handleMessage(const Value& message) {
  // Messages from other players have no result.
  if (!message["result"].toBool() && !message["msg"].toText().empty()) {
    if (message["msg"] == "金币不足") return warnOfMissingGold();
    return newTip(message["msg"].toText());
  }
  // The gold that is left after throwing something. Phrases and expressions cost nothing.
  if (message.has("gold") && message["faceId"].toInt() < kPhraseOffset) {
    // Others throw too: their gold is dispatched, but not saved as this player's.
    const int64_t gold = message["gold"].toInt(), playerId = message["playerId"].toInt();
    if (playerId == data().player.getPlayerId()) data().player.setGold(gold);
    mainController().dispatchGold(gold, playerId);
  }
  data().chat.addMessagesAndNotices(Value::list({message}));
}

}  // namespace

ChatMsgManager::ChatMsgManager() : BaseMsg("hall2/res/pb/PBChat.pb") {
  on("chat_face", handleMessage);
  on("broadcast",
     [](const Value& notice) { data().chat.addMessagesAndNotices(notice["broadcastList"]); });
}
