/*
 * Fills the bar at the top of a screen with the player's currencies, name, avatar and VIP level,
 * and keeps them current. fillTopBar() looks for each panel and skips those that the layout lacks,
 * so different layouts can share this code. Each part is filled once at the start and again when a
 * signal reports a change of its data. The signal connections are made with the node that they
 * update, and feature switches hide parts whose feature is off.
 */
#include "engine/core/Text.h"
#include "engine/node/Label.h"
#include "engine/ui/Control.h"
#include "engine/ui/Progress.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/component/FeatureButton.h"
#include "module/hall2/script/component/Grows.h"
#include "module/hall2/script/component/Head.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/ScreenFit.h"

namespace {

struct CurrencyPanel {
  const char *panelName, *labelName, *plusButtonName;
  int growId;
  const char* windowName;
  int goodsType;  // the shop's tab; 0 if the window isn't the shop
  const char* featureKey;
};
constexpr CurrencyPanel kCurrencyPanels[] = {
    {"iv_money_bg", "lb_money", "btn_add_money", Grow::GOLD, "showShop", 1, "btnMall"},
    {"iv_diamond_bg", "lb_diamond", "btn_add_diamond", Grow::DIAMOND, "showShop", 2, "btnMall"},
    {"iv_jq_bg", "lb_jq", "btn_add_jq", Grow::COUPON, "showPhoneCost", 0, "btnExchangeCenter"}};

// Keeps the pointer `featureKey` for later signals, so it must point to a text that lasts, such as
// a literal.
void showWhileFeatureIsOn(Node& node, const char* featureKey) {
  const auto updateVisibility = [&node, featureKey](std::string_view) {
    node.setVisible(data().switches.isOn(featureKey));
  };
  // The signal reports only later changes, so the first state is set here.
  updateVisibility({});
  data().switches.changed.connect(&node, updateVisibility);
}

// Longer numbers don't fit.
constexpr AmountStyle kFittingAmountStyle{10'000'000'000, 2, "万", "亿"};

void showCurrency(const Parts& bar, const CurrencyPanel& currency) {
  Node& panel = bar.part(currency.panelName);
  bindCount(panel.child<Label>(currency.labelName), currency.growId,
            [](int64_t count) { return amountText(count, kFittingAmountStyle); });
  // Captures a reference, which stays valid because the entries of kCurrencyPanels are static. A
  // local CurrencyPanel would be gone at the click.
  const auto openWindow = [&currency] {
    hall().open(currency.windowName, {{"goodsType", currency.goodsType}});
  };
  bar.click(currency.panelName, SoundCue::Open, openWindow);
  // The plus button is optional. If its feature is off, the button is hidden, but a click on the
  // panel still opens the window.
  Node* plusButton = panel.findChild(currency.plusButtonName);
  if (!plusButton) return;
  Parts(panel).click(currency.plusButtonName, SoundCue::Open, openWindow);
  showWhileFeatureIsOn(*plusButton, currency.featureKey);
}

// Some channels don't let players choose their names. There the id is shown.
std::string playerNameOrId() {
  const auto& channel = data().channelData;
  if (channel.get_product_band() == "vuvevi" || channel.isHideModifyName())
    return std::to_string(data().player.getPlayerId());
  return data().player.getPlayer()["nick"].toText();
}

void showAvatar(Node& parent) {
  Node& avatar = parent.addChild(newHeadCell());
  avatar.setPosition({});
  avatar.child("iv_vip").removeFromParent();  // the level is shown next to the avatar
  showOwnHead(avatar);
  showWhileFeatureIsOn(avatar.child("iv_frame"), "btnVipRight");  // it shows the level, too
  bindFeature(avatar, "btnPhoneBind");
}

// Called again after each change of the level or its credits, so it sets every part anew,
// including those to hide or clear.
void showVip(const Parts& panel) {
  const bool hasNextLevelText = !panel.findAll("Text_next").empty();  // then all digits are shown
  const auto vip = data().player.getMemberInfo(hasNextLevelText);
  panel.setPicture("icon_vip", get_vip_img(vip.level));
  panel.setShown("icon_vip", vip.level > 0);
  panel.setText("lb_vip_percent", vip.creditsText);
  panel.part<LoadingBar>("bar_vip").setPercent(float(vip.percent));
  if (hasNextLevelText)
    panel.setText("Text_next", vip.missingCredits > 0
                                   ? textf("再充值%lld元升至会员%d", (long long)vip.missingCredits,
                                           vip.level + 1)
                                   : "");
}

}  // namespace

Node& createTopBar(Node& parent, const std::string& layout) {
  Node& node = addBar(parent, layout, Side::Left, {0, OFFSET_FOR_IPX.y});
  fillTopBar(node);
  return node;
}

void fillTopBar(Node& node) {
  const Parts bar(node);
  // Returns null for a part that the layout doesn't have.
  const auto findPart = [&](const char* name) {
    const auto found = bar.findAll(name);
    return found.empty() ? nullptr : found[0];
  };
  for (const CurrencyPanel& currency : kCurrencyPanels)
    if (findPart(currency.panelName)) showCurrency(bar, currency);

  if (Node* panel = findPart("iv_player_bg")) {
    // The name may reach the right edge of the panel: at a width of 300 and a label at 80, it gets
    // 220.
    const float maxWidth = panel->getContentSize().width - panel->child("lb_name").getPositionX();
    const auto updateName = [panel = Parts(*panel), maxWidth] {
      panel.setText("lb_name", playerNameOrId(), maxWidth);
    };
    updateName();
    // The name is part of the player record, so changes of other values don't matter here.
    data().player.changed.connect(panel, [updateName](int growId) {
      if (growId == PlayerStore::kPlayerRecord) updateName();
    });
    if (Node* avatarParent = panel->findChild("node_head")) showAvatar(*avatarParent);
  }
  if (Node* panel = findPart("iv_vip_bg")) {
    showWhileFeatureIsOn(*panel, "btnVipRight");
    showVip(Parts(*panel));
    // The level and the credits arrive as separate values, and either one changes what the panel
    // shows.
    data().player.changed.connect(panel, [panel](int growId) {
      if (growId == Grow::VIP || growId == Grow::VIP_CREDITS) showVip(Parts(*panel));
    });
    if (panel->findChild("btn_vip_add"))
      Parts(*panel).click("btn_vip_add", SoundCue::Open, [] { hall().open("showVip"); });
  }
}
