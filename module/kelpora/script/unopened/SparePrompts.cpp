// Questions about a purchase, and about a cannon skin that has expired. The game doesn't open them
// yet.
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/utils/Prompt.h"
#include "module/sdk/pb/Cmd.h"

namespace {

// The arguments are {ecaId, cost, buy, towards}, where "ecaId" is the number of the exchange.
const bool isPurchasePromptAdded = addPrompt("PopupConfirm", [](const Value& param) {
  return Prompt{"是否消耗" + param["cost"].toText() + "兑换" + param["buy"].toText() + "，用于" +
                    param["towards"].toText() + "？",
                [id = param["ecaId"]] { cmd("eca_compose", {{"schemeId", id}}); }, true, true};
});
const bool isExpiredCannonPromptAdded = addPrompt("PopupCannonOutOfDate", [](const Value& param) {
  return Prompt{"您的" + param["cannonName"].toText() + "炮台皮肤已到期，是否续购？",
                [] { showPopup("skin"); }, true, true};
});
const bool isPlainTextPromptAdded = addPrompt("PopupPromt", [](const Value& param) {
  return Prompt{param["text"].toText(), {}, false, true};
});

}  // namespace
