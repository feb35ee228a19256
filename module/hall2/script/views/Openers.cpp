// The functions of Hall that open views. They are here because they need the views. kRules has the
// window names that lead to another view, or to none.
#include <algorithm>
#include <map>

#include "engine/file/Files.h"
#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Awards.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/views/hall/HallView.h"
#include "module/hall2/script/views/items/CurrentAwardView.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"

namespace {

// Returns the name of the window to open instead: usually the same one, or "" for none.
using Rule = std::string_view (*)(std::string_view windowName, const Value& arguments);

// Offers the discounted first purchase instead of the shop, except for the rarer goods.
std::string_view shopRule(std::string_view, const Value& arguments) {
  constexpr int kFirstRareGoodsType = 3;
  const bool isDiscounted =
      arguments["goodsType"].toInt() < kFirstRareGoodsType && ShopData::isFirstChargeDiscount();
  return isDiscounted ? "showPayFirst" : "showShopView";
}

// Opens nothing if the current game's shop doesn't sell these goods.
std::string_view shopViewRule(std::string_view windowName, const Value& arguments) {
  const int64_t goodsType = arguments["goodsType"].toInt();
  const Value tabs = ShopData::getShopListByGameId(mainController().curGameId);
  const auto sells = [&](const Value& tab) { return tab["type"] == goodsType; };
  return goodsType == 0 || std::ranges::any_of(tabs, sells) ? windowName : "";
}

std::string_view payFirstRule(std::string_view windowName, const Value&) {
  if (ShopData::isFristPay()) return newTip("你已购买过一元首充"), "";
  if (ShopData::isOneYuan()) return "showWeekCard";
  return ShopData::isHalfMonth() ? "" : windowName;
}

// Only one item view can be open: a new one replaces it.
std::string_view itemRule(std::string_view windowName, const Value&) {
  for (const char* viewName : {"ItemPop", "ItemView"}) hall().removeView(viewName);
  return windowName;
}
std::string_view onlineRule(std::string_view windowName, const Value&) {
  hall().removeView(windowName == "showOnlineView" ? "OnlineView" : "OnlineIconView");
  return mainController().curZoneId ? windowName : "";  // only for players in a room
}

std::string_view timedGiftRule(std::string_view, const Value&) {
  return VQTimeUtil::checkIsFixedView() && data().welfare.checkFixed() ? "showTimeAward" : "";
}

// After the first login of a day, the record has VIP players' added gold, or an invitation.
std::string_view privilegeGoldRule(std::string_view windowName, const Value&) {
  const Value& goldInfo = data().player.getPlayer()["replenishGoldInfo"];
  return goldInfo["push"].toBool() || goldInfo["inform"].toBool() ? windowName : "";
}

std::string_view identityRule(std::string_view windowName, const Value&) {
  const bool isAsked =
      config().isIdentityCheckOn && !data().playTime.isReal && data().player.needsIdentity();
  return isAsked ? windowName : "";
}

const std::map<std::string_view, Rule> kRules{
    {"showShop", shopRule},         {"showShopView", shopViewRule},
    {"showPayFirst", payFirstRule}, {"showItemView", itemRule},
    {"showItemView1", itemRule},    {"showOnlineIcon", onlineRule},
    {"showOnlineView", onlineRule}, {"showFixedViews", timedGiftRule},
    {"showIndulge", identityRule},  {"showPrivilegeGold", privilegeGoldRule},
};

}  // namespace

ViewBase* Hall::open(std::string_view windowName, const Value& arguments, Node* parent) {
  const Value& windowRecord = openersFile_["openers"][windowName];
  if (!windowRecord) throw ProgramError("openers.json has no opener " + std::string(windowName));
  if (windowRecord.has("switch") && !data().switches.isOn(windowRecord["switch"].toText()))
    return nullptr;
  if (windowRecord["guard"].toBool() && warnIfDownloading()) return nullptr;
  if (const auto rule = kRules.find(windowName); rule != kRules.end()) {
    const std::string_view windowToOpen = rule->second(windowName, arguments);
    if (windowToOpen.empty()) return nullptr;
    if (windowToOpen != windowName) {
      ViewBase* const otherView = open(windowToOpen, arguments, parent);
      // This window opens after the other view has closed.
      const std::string nextWindowName = windowRecord["then"].toText();
      if (otherView && !nextWindowName.empty() && nextWindowName != windowToOpen)
        otherView->onClose.connect(
            this, [this, nextWindowName, arguments] { open(nextWindowName, arguments); });
      return otherView;
    }
  }
  return show(windowRecord["view"].toText(), windowRecord["title"], arguments, parent,
              int(windowRecord["order"].toInt()));
}

void Hall::openInstead(ViewBase& view, std::string_view windowName, const Value& arguments) {
  const Ref<Node> self(&view);  // `windowName` may point into one of its nodes
  view.removeSelf();
  open(windowName, arguments);
}

// If the view doesn't exist yet, shows an empty window with the title.
ViewBase* Hall::show(const std::string& viewName, const Value& title, const Value& arguments,
                     Node* parent, int zOrder) {
  if (hasView(viewName)) return &addView(viewName, arguments, parent, zOrder);
  if (ViewBase* openView = getView(viewName)) return openView;
  ViewBase& emptyWindow = addView("ComingView", {{"title", title}});
  if (!viewName.empty()) emptyWindow.setName(viewName);
  return &emptyWindow;
}

void Hall::showAdJump(std::string_view kind, const Value& argument) {
  if (kind == "game") {
    if (auto* lobby = getView<HallView>("HallView")) lobby->enterGame(int(argument.toInt()));
  } else if (kind == "jumpqq") {
    host().openUrl(config().externalServices["QQ_GROUP"].toText());
  } else if (kind == "jinPaiGui") {
    vqsdk().sendToGame("jinPaiGui");  // the game opens the room itself
  }
  // Some kinds have a target for each argument, such as "chargeActive1".
  const Value& targets = openersFile_["jumps"];
  const std::string targetName(kind);
  const Value& target =
      targets.has(targetName) ? targets[targetName] : targets[targetName + argument.toText()];
  if (!target) return;
  const std::string windowName = target["open"].toText();
  const Value& switchKey = openersFile_["openers"][windowName]["switch"];
  // An advert is shown even if its feature is off. Tell the player.
  if (switchKey && !data().switches.isOn(switchKey.toText()))
    return newTip(windowName == "showPayFirst" && ShopData::isFristPay() ? "你已购买过一元首充"
                                                                         : "功能暂未开放");
  Value arguments = target["arguments"];
  if (target.has("argument")) arguments.set(target["argument"].toText(), argument);
  open(windowName, arguments);
}

void Hall::showTaskJump(int jumpId) {
  if (jumpId >= 100) return showAdJump("game", jumpId);
  const Value targets = files().readJson("hall2/res/task/jumps.json");
  const Value& target = targets[std::to_string(jumpId)];
  showAdJump(target[0].toText(), target[1]);
}

void Hall::showTopic(EventTopic topic, const Value& reply) {
  struct Screen {
    const char *requiredField, *viewName, *title;
  };
  constexpr Screen kScreens[] = {{"topicActiveGroup", "ActiveTopicMain", "主题活动"},
                                 {"baseInfo", "SmallTopicMain", "限时活动"},
                                 {"baseInfo", "ElfTopicMain", "精灵活动"}};
  const auto& [requiredField, viewName, title] = kScreens[int(topic)];
  if (reply.has(requiredField)) show(viewName, title, reply);
}

void Hall::show_RewardList(const Value& items, const Object* owner, std::function<void()> onClosed,
                           std::function<void()> openNext) {
  auto& view = addView("CurrentAwardView", {}, nullptr, 999);
  dynamic_cast<CurrentAwardView&>(view).addItems(
      items, {AliveCheck(owner), std::move(onClosed), std::move(openNext)});
  equipNewItems(items);
  // Otherwise a catch in the same second would show this gold as its own.
  data().player.holdBack(Grow::GOLD, amountOf(items, Grow::GOLD)).releaseAll();
}
