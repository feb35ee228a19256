// Opens the lobby's views. kRules has the openers that lead to another view, or to none.
#include <algorithm>
#include <map>

#include "host/Host.h"
#include "module/config/config.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/IndulgeData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/data/TopicData.h"
#include "module/hall2/script/data/WelfareData.h"
#include "module/hall2/script/views/hall/HallView.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/VQSDK.h"

namespace {

// Returns the opener to use instead: usually the same one, or "" for none.
using Rule = std::string_view (*)(std::string_view opener, const Value& arguments);

// Offers the discounted first purchase instead of the shop, except for the rarer goods.
std::string_view shopRule(std::string_view, const Value& arguments) {
  constexpr int kFirstRareType = 3;
  const bool isDiscounted =
      arguments["goodsType"].toInt() < kFirstRareType && ShopData::isFirstChargeDiscount();
  return isDiscounted ? "showPayFirst" : "showShopView";
}

// Opens nothing if the current game's shop doesn't sell these goods.
std::string_view shopViewRule(std::string_view opener, const Value& arguments) {
  const int64_t type = arguments["goodsType"].toInt();
  const Value tabs = ShopData::getShopListByGameId(mainController().curGameId);
  const auto sells = [&](const Value& tab) { return tab["type"] == type; };
  return type == 0 || std::ranges::any_of(tabs, sells) ? opener : "";
}

std::string_view payFirstRule(std::string_view opener, const Value&) {
  if (ShopData::isFristPay()) return newTip("你已购买过一元首充"), "";
  if (ShopData::isOneYuan()) return "showWeekCard";
  return ShopData::isHalfMonth() ? "" : opener;
}

// Only one item view can be open: a new one replaces it.
std::string_view itemRule(std::string_view opener, const Value&) {
  for (const char* view : {"ItemPop", "ItemView"}) hall().removeView(view);
  return opener;
}
std::string_view onlineRule(std::string_view opener, const Value&) {
  hall().removeView(opener == "showOnlineView" ? "OnlineView" : "OnlineIconView");
  return mainController().curZoneId ? opener : "";  // only for players in a room
}

std::string_view timedGiftRule(std::string_view, const Value&) {
  return VQTimeUtil::checkIsFixedView() && data().welfare.checkFixed() ? "showTimeAward" : "";
}

std::string_view indulgeRule(std::string_view opener, const Value&) {
  return config().isIdentityCheckOn && !data().indulge.isReal ? opener : "";
}

const std::map<std::string_view, Rule> kRules{
    {"showShop", shopRule},         {"showShopView", shopViewRule},
    {"showPayFirst", payFirstRule}, {"showItemView", itemRule},
    {"showItemView1", itemRule},    {"showOnlineIcon", onlineRule},
    {"showOnlineView", onlineRule}, {"showFixedViews", timedGiftRule},
    {"showIndulge", indulgeRule},
};

}  // namespace

ViewBase* Hall::open(std::string_view opener, const Value& arguments, Node* parent) {
  const Value& row = openers_["openers"][opener];
  if (!row) throw ProgramError("openers.json has no opener " + std::string(opener));
  if (row.has("switch") && !data().switches.isOn(row["switch"].toText())) return nullptr;
  if (row["guard"].toBool() && warnIfDownloading()) return nullptr;
  if (const auto rule = kRules.find(opener); rule != kRules.end()) {
    const std::string_view openerToUse = rule->second(opener, arguments);
    if (openerToUse.empty()) return nullptr;
    if (openerToUse != opener) {
      ViewBase* const otherView = open(openerToUse, arguments, parent);
      const std::string nextOpener = row["then"].toText();  // opens after the other view has closed
      if (otherView && !nextOpener.empty() && nextOpener != openerToUse)
        otherView->closed.connect(this,
                                  [this, nextOpener, arguments] { open(nextOpener, arguments); });
      return otherView;
    }
  }
  return show(row["view"].toText(), row["title"], arguments, parent, int(row["order"].toInt()));
}

void Hall::openInstead(ViewBase& view, std::string_view opener, const Value& arguments) {
  const Ref<Node> self(&view);  // `opener` may point into one of its nodes
  view.removeSelf();
  open(opener, arguments);
}

// If the view doesn't exist yet, shows an empty window with the title.
ViewBase* Hall::show(const std::string& view, const Value& title, const Value& arguments,
                     Node* parent, int order) {
  if (hasView(view)) return &addView(view, arguments, parent, order);
  if (ViewBase* openView = getView(view)) return openView;
  ViewBase& emptyWindow = addView("ComingView", {{"title", title}});
  if (!view.empty()) emptyWindow.setName(view);
  return &emptyWindow;
}

void Hall::showAdJump(std::string_view kind, const Value& argument) {
  if (kind == "game") {
    if (auto* lobby = getView<HallView>("HallView")) lobby->enterGame(int(argument.toInt()));
  } else if (kind == "jumpqq") {
    host().openUrl(config().services["QQ_GROUP"].toText());
  } else if (kind == "jinPaiGui") {
    vqsdk().sendToGame("jinPaiGui");  // the game opens the room itself
  }
  const Value& jumps = openers_["jumps"];
  const std::string name(kind);
  const Value& jump = jumps.has(name) ? jumps[name] : jumps[name + argument.toText()];
  if (!jump) return;
  const std::string opener = jump["open"].toText();
  const Value& switchKey = openers_["openers"][opener]["switch"];
  // An advert is shown even if its feature is off. Tell the player.
  if (switchKey && !data().switches.isOn(switchKey.toText()))
    return newTip(opener == "showPayFirst" && ShopData::isFristPay() ? "你已购买过一元首充"
                                                                     : "功能暂未开放");
  Value arguments = jump["arguments"];
  if (jump.has("argument")) arguments.set(jump["argument"].toText(), argument);
  open(opener, arguments);
}

void Hall::showTopic(Topic topic, const Value& reply) {
  struct Screen {
    const char *neededField, *view, *title;
  };
  constexpr Screen kScreens[] = {{"topicActiveGroup", "ActiveTopicMain", "主题活动"},
                                 {"baseInfo", "SmallTopicMain", "限时活动"},
                                 {"baseInfo", "ElfTopicMain", "精灵世纪"}};
  const auto& [neededField, view, title] = kScreens[int(topic)];
  if (reply.has(neededField)) show(view, title, reply);
}
