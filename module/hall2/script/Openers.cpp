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
std::string_view shop(std::string_view, const Value& arguments) {
  constexpr int kRare = 3;
  const bool isOffered =
      arguments["goodsType"].toInt() < kRare && ShopData::isFirstChargeDiscount();
  return isOffered ? "showPayFirst" : "showShopView";
}

// Opens nothing if the current game's shop doesn't sell these goods.
std::string_view shopView(std::string_view opener, const Value& arguments) {
  const int64_t type = arguments["goodsType"].toInt();
  const Value tabs = ShopData::getShopListByGameId(mainController().curGameId);
  const auto sells = [&](const Value& tab) { return tab["type"] == type; };
  return type == 0 || std::ranges::any_of(tabs, sells) ? opener : "";
}

std::string_view payFirst(std::string_view opener, const Value&) {
  if (ShopData::isFristPay()) return newTip("你已购买过一元首充"), "";
  if (ShopData::isOneYuan()) return "showWeekCard";
  return ShopData::isHalfMonth() ? "" : opener;
}

// Only one item view can be open: a new one replaces it.
std::string_view item(std::string_view opener, const Value&) {
  for (const char* view : {"ItemPop", "ItemView"}) hall().removeView(view);
  return opener;
}
std::string_view online(std::string_view opener, const Value&) {
  hall().removeView(opener == "showOnlineView" ? "OnlineView" : "OnlineIconView");
  return mainController().curZoneId ? opener : "";  // only for players in a room
}

std::string_view timedGift(std::string_view, const Value&) {
  return VQTimeUtil::checkIsFixedView() && data().welfare.checkFixed() ? "showTimeAward" : "";
}

std::string_view indulge(std::string_view opener, const Value&) {
  return config().indulgeShow && !data().indulge.isReal ? opener : "";
}

const std::map<std::string_view, Rule> kRules{
    {"showShop", shop},         {"showShopView", shopView},    {"showPayFirst", payFirst},
    {"showItemView", item},     {"showItemView1", item},       {"showOnlineIcon", online},
    {"showOnlineView", online}, {"showFixedViews", timedGift}, {"showIndulge", indulge},
};

}  // namespace

ViewBase* Hall::open(std::string_view opener, const Value& arguments, Node* parent) {
  const Value& row = openers_["openers"][opener];
  if (!row) throw ProgramError("openers.json has no opener " + std::string(opener));
  if (row.has("switch") && !data().switches.isOn(row["switch"].toText())) return nullptr;
  if (row["guard"].toBool() && mustWait()) return nullptr;
  if (const auto rule = kRules.find(opener); rule != kRules.end()) {
    const std::string_view meant = rule->second(opener, arguments);
    if (meant.empty()) return nullptr;
    if (meant != opener) {
      ViewBase* const instead = open(meant, arguments, parent);
      const std::string then = row["then"].toText();  // opens after the other view has closed
      if (instead && !then.empty() && then != meant)
        instead->closed.connect(this, [this, then, arguments] { open(then, arguments); });
      return instead;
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
  if (ViewBase* open = getView(view)) return open;
  ViewBase& frame = addView("ComingView", {{"title", title}});
  if (!view.empty()) frame.setName(view);
  return &frame;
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
  const Value& feature = openers_["openers"][opener]["switch"];
  // An advert is shown even if its feature is off. Tell the player.
  if (feature && !data().switches.isOn(feature.toText()))
    return newTip(opener == "showPayFirst" && ShopData::isFristPay() ? "你已购买过一元首充"
                                                                     : "功能暂未开放");
  Value arguments = jump["arguments"];
  if (jump.has("argument")) arguments.set(jump["argument"].toText(), argument);
  open(opener, arguments);
}

void Hall::showTopic(Topic topic, const Value& reply) {
  struct Screen {
    const char *needs, *view, *title;
  };
  constexpr Screen kScreens[] = {{"topicActiveGroup", "ActiveTopicMain", "主题活动"},
                                 {"baseInfo", "SmallTopicMain", "限时活动"},
                                 {"baseInfo", "ElfTopicMain", "精灵世纪"}};
  const auto& [needs, view, title] = kScreens[int(topic)];
  if (reply.has(needs)) show(view, title, reply);
}
