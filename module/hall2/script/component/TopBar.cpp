#include "engine/core/Text.h"
#include "engine/draw/Label.h"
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

struct Wealth {
  const char *panel, *label, *addButton;
  int growId;
  const char* opener;
  int goodsType;
};
constexpr Wealth kWealth[] = {
    {"iv_money_bg", "lb_money", "btn_add_money", Grow::GOLD, "showShop", 1},
    {"iv_diamond_bg", "lb_diamond", "btn_add_diamond", Grow::DIAMOND, "showShop", 2},
    {"iv_jq_bg", "lb_jq", "btn_add_jq", Grow::COUPON, "showPhoneCost", 0}};

void showWhileOn(Node& node, const char* key) {
  const auto show = [&node, key](std::string_view) { node.setVisible(data().switches.isOn(key)); };
  show({});
  data().switches.changed.connect(&node, show);
}

constexpr AmountStyle kFittingStyle{10'000'000'000, 2, "万", "亿"};  // longer numbers don't fit

void showWealth(const Parts& bar, const Wealth& wealth) {
  Node& panel = bar.part(wealth.panel);
  bindCount(panel.child<Label>(wealth.label), wealth.growId,
            [](int64_t count) { return amountText(count, kFittingStyle); });
  const auto open = [&wealth] { hall().open(wealth.opener, {{"goodsType", wealth.goodsType}}); };
  bar.click(wealth.panel, SoundCue::Open, open);
  Node* addButton = panel.findChild(wealth.addButton);
  if (!addButton) return;
  Parts(panel).click(wealth.addButton, SoundCue::Open, open);
  if (wealth.goodsType) showWhileOn(*addButton, "btnMall");
}

// Some channels don't let players choose their names. There the id is shown.
std::string shownName() {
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
  bindFeature(avatar, "btnPhoneBind");
}

void showVip(const Parts& panel) {
  const bool showsMissing = !panel.all("Text_next").empty();  // what is missing for the next level
  const auto vip = data().player.getMemberInfo(showsMissing);
  panel.setPicture("icon_vip", get_vip_img(vip.level));
  panel.setShown("icon_vip", vip.level > 0);
  panel.setText("lb_vip_percent", vip.text);
  panel.part<LoadingBar>("bar_vip").setPercent(float(vip.percent));
  if (showsMissing)
    panel.setText("Text_next", vip.missingCredits > 0
                                   ? textf("再充值%lld元升至会员%d", (long long)vip.missingCredits,
                                           vip.level + 1)
                                   : "");
}

}  // namespace

Node& createTopBar(Node& parent, const std::string& layout) {
  Node& node = addBar(parent, layout, Corner::Left, {0, OFFSET_FOR_IPX.y});
  fillTopBar(node);
  return node;
}

void fillTopBar(Node& node) {
  const Parts bar(node);
  const auto findPart = [&](const char* name) {
    const auto found = bar.all(name);
    return found.empty() ? nullptr : found[0];
  };
  for (const Wealth& wealth : kWealth)
    if (findPart(wealth.panel)) showWealth(bar, wealth);

  if (Node* panel = findPart("iv_player_bg")) {
    const float maxWidth = panel->getContentSize().width - panel->child("lb_name").getPositionX();
    const auto updateName = [panel = Parts(*panel), maxWidth] {
      panel.setText("lb_name", shownName(), maxWidth);
    };
    updateName();
    data().player.changed.connect(panel, [updateName](int growId) {
      if (growId == 0) updateName();
    });
    if (Node* avatarParent = panel->findChild("node_head")) showAvatar(*avatarParent);
  }
  if (Node* panel = findPart("iv_vip_bg")) {
    showWhileOn(*panel, "btnVipRight");
    showVip(Parts(*panel));
    data().player.changed.connect(panel, [panel](int growId) {
      if (growId == Grow::VIP || growId == Grow::VIP_CREDITS) showVip(Parts(*panel));
    });
    if (panel->findChild("btn_vip_add"))
      Parts(*panel).click("btn_vip_add", SoundCue::Open, [] { hall().open("showVip"); });
  }
}
