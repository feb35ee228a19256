// The questions of a room, if the player doesn't have enough of something or is about to spend it.
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Requests.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/utils/Prompt.h"

namespace {

// Type 1 is gold, type 2 is diamonds.
std::function<void()> openShopCallback(int goodsType) {
  return [goodsType] { hall().open("showShop", {{"goodsType", goodsType}}); };
}

constexpr const char* kNoDiamondsText = "您的钻石不足，是否立即购买？";

const bool isNoGoldPromptAdded = addPrompt("lackofgold", [](const Value&) {
  return Prompt{"您的金币不足，是否立即购买？", openShopCallback(1)};
});
const bool isNoDiamondsPromptAdded = addPrompt("lackofdiamond", [](const Value&) {
  return Prompt{kNoDiamondsText, openShopCallback(2), true, true};
});

// The arguments are {index, progress, condition, data}. Only index 1 uses the others: the diamonds
// that the player has, the diamonds that replace the missing stones, and the cannon level to
// unlock.
Prompt messagePrompt(const Value& arguments) {
  switch (arguments["index"].toInt()) {
    case 1:
      return {"强化石数量不足，是否消耗钻石补足强化石？", [arguments] {
                if (arguments["progress"].toInt() < arguments["condition"].toInt())
                  showPopup("Message", {{"index", 2}});
                else
                  requestUnlock(int(arguments["data"].toInt()));
              }};
    case 2:
      return {kNoDiamondsText, openShopCallback(2)};
    case 3:
      return {"您未达到奖励领取条件", {}, false};
    case 4:
      return {"一键兑换功能会根据花色组合从多到少自动匹配兑换，是否确认兑换？", [] {
                if (Room* room = Room::current()) claim(*room, "color_exchange", {{"type", 1}});
              }};
    default:
      return {};
  }
}
const bool isMessagePromptAdded = addPrompt("Message", messagePrompt);

}  // namespace
