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
  const char *plate, *count, *more;
  int grow;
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

constexpr AmountStyle kFitting{10'000'000'000, 2, "万", "亿"};  // longer numbers don't fit

void showPurse(const Parts& bar, const Wealth& purse) {
  Node& plate = bar.part(purse.plate);
  bindCount(plate.child<Label>(purse.count), purse.grow,
            [](int64_t count) { return amountText(count, kFitting); });
  const auto open = [&purse] { hall().open(purse.opener, {{"goodsType", purse.goodsType}}); };
  bar.click(purse.plate, SoundCue::Open, open);
  Node* more = plate.findChild(purse.more);
  if (!more) return;
  Parts(plate).click(purse.more, SoundCue::Open, open);
  if (purse.goodsType) showWhileOn(*more, "btnMall");
}

// Some channels don't let players choose their names. There the id is shown.
std::string nameShown() {
  const auto& channel = data().channelData;
  if (channel.get_product_band() == "vuvevi" || channel.isHideModifyName())
    return std::to_string(data().player.getPlayerId());
  return data().player.getPlayer()["nick"].toText();
}

void showOwner(Node& place) {
  Node& head = place.addChild(newHeadCell());
  head.setPosition({});
  head.child("iv_vip").removeFromParent();  // the level is shown next to the avatar
  showOwnHead(head);
  bindFeature(head, "btnPhoneBind");
}

void showVip(const Parts& plate) {
  const bool showsNext = !plate.all("Text_next").empty();  // what is missing for the next level
  const auto member = data().player.getMemberInfo(showsNext);
  plate.setPicture("icon_vip", get_vip_img(member.level));
  plate.setShown("icon_vip", member.level > 0);
  plate.setText("lb_vip_percent", member.text);
  plate.part<LoadingBar>("bar_vip").setPercent(float(member.percent));
  if (showsNext)
    plate.setText("Text_next", member.needed > 0 ? textf("再充值%lld元升至会员%d",
                                                         (long long)member.needed, member.level + 1)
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
  const auto find = [&](const char* name) {
    const auto found = bar.all(name);
    return found.empty() ? nullptr : found[0];
  };
  for (const Wealth& purse : kWealth)
    if (find(purse.plate)) showPurse(bar, purse);

  if (Node* plate = find("iv_player_bg")) {
    const float room = plate->getContentSize().width - plate->child("lb_name").getPositionX();
    const auto write = [plate = Parts(*plate), room] {
      plate.setText("lb_name", nameShown(), room);
    };
    write();
    data().player.changed.connect(plate, [write](int id) {
      if (id == 0) write();
    });
    if (Node* place = plate->findChild("node_head")) showOwner(*place);
  }
  if (Node* plate = find("iv_vip_bg")) {
    showWhileOn(*plate, "btnVipRight");
    showVip(Parts(*plate));
    data().player.changed.connect(plate, [plate](int id) {
      if (id == Grow::VIP || id == Grow::VIP_CREDITS) showVip(Parts(*plate));
    });
    if (plate->findChild("btn_vip_add"))
      Parts(*plate).click("btn_vip_add", SoundCue::Open, [] { hall().open("showVip"); });
  }
}
