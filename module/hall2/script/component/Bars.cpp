/*
 * Builds the lobby's left and bottom bars from their layouts and connects the buttons. addBar()
 * loads, scales and places a layout, then bindBar() ties the buttons to feature keys and moves the
 * visible ones together. The submenus go through bindMenu(), which also fits their width to the
 * visible buttons. Whether a submenu is open is stored nowhere but in the visibility of its node,
 * which the click and key handlers read or set.
 */
#include "module/hall2/script/component/Bars.h"

#include "engine/layout/Layout.h"
#include "engine/scene/Director.h"
#include "module/game/controller/MainController.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/FeatureButton.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/pb/Cmd.h"
#include "module/sdk/util/VQInterface.h"

namespace {

// A menu that is as wide as its visible buttons need.
void bindMenu(Node& menu, const std::vector<BarButton>& buttons) {
  // The size, left edge and step are measured before bindBar() runs, because bindBar() moves the
  // buttons and calls the callback at once. Each later call starts from these original values, so
  // repeated changes don't add up.
  const Size fullSize = menu.getContentSize();
  const float leftX = menu.getBoundingBox().x;
  // The gap between the first two buttons counts as the step for the whole menu, so the list needs
  // at least two buttons, evenly spaced in the layout.
  const float buttonStep = menu.child(buttons[1].nodeName).getPositionX() -
                           menu.child(buttons[0].nodeName).getPositionX();
  bindBar(menu, buttons,
          [&menu, fullSize, leftX, buttonStep, buttonCount = buttons.size()](size_t visibleCount) {
            // With 5 buttons, a step of 100 and a full width of 520, 3 visible buttons give 520 -
            // 100 * 2 = 320.
            menu.setContentSize(
                {fullSize.width - buttonStep * float(buttonCount - visibleCount), fullSize.height});
            // The position is that of the anchor point, so it must follow the new width to keep
            // the left edge in place. With the edge at 40, a width of 320 and an anchor of 0.5, x
            // becomes 200.
            menu.setPositionX(leftX + menu.getContentSize().width * menu.getAnchorPoint().x);
          });
}

void closeByBackKey(Node& panel, std::function<void()> close) {
  director().addKeyListener(panel, [close = std::move(close)](Key key) {
    if (key == Key::Back) close();
  });
}

// Only the store "oppo" has a community of players.
bool isCommunityOffered() {
  return data().switches.isOn("btnOppoCommunity") &&
         data().channelData.get_product_band() == "oppo" &&
         vqInterface().call("isShowOppoCommunity").toBool();
}

}  // namespace

Node& addBar(Node& parent, const std::string& layout, Side side, Vec2 notchOffset) {
  Node& bar = parent.addChild(loadLayout(layout));
  const float scale = windowScale();
  bar.setScale(scale);
  // Makes up for the width lost by scaling, so that the right edge stays put: at a scale of 0.9, a
  // bar 1280 wide shrinks to 1152 and starts at 128.
  if (side == Side::Right) bar.setPositionX(director().getDesignSize().width * (1 - scale));
  // Comes after the placement by side, which sets x anew and would discard the offset.
  if (IPhoneXMore()) bar.setPosition(bar.getPosition() + notchOffset);
  return bar;
}

Node& createLeftBtns(Node& parent) {
  Node& bar = addBar(parent, "public/LeftBtns.csb", Side::Left, {OFFSET_FOR_IPX.x, 0});
  // The names of the nodes don't match their features.
  bindBar(bar, {{"btn_exchange_center", "btnExchangeCenter"},
                {"btn_month", "btnWelfare"},
                {"btn_vip_right", "btnMonth"},
                {"btn_red", "btnVipShop"}});
  Node& welfareMenu = bar.child("iv_welfare_extend");
  bindMenu(welfareMenu, {{"btn_day_sign", "btnSign"},
                         {"btn_time_award", "btnTimeAward"},
                         {"btn_broke", "btnBrokeTip"},
                         {"btn_shareFriends", "btnShareFriends"},
                         {"btn_celebrity", "btnPhoenixRank"}});
  const Parts parts(bar);
  // The menu and its mask are shown and hidden together. The mask can therefore be tapped only
  // while the menu is open, and the shared toggle then closes it.
  const auto setMenuOpen = [parts](bool isOpen) {
    parts.setShown("iv_welfare_extend", isOpen);
    parts.setShown("Image_mask", isOpen);
  };
  const auto toggleMenu =
      ignoreDoubleTap([&welfareMenu, setMenuOpen] { setMenuOpen(!welfareMenu.isVisible()); });
  parts.click("btn_month", SoundCue::Open, toggleMenu);
  parts.click("Image_mask", SoundCue::None, toggleMenu);
  // Sets the state instead of toggling it, so that the back key can't open a closed menu.
  closeByBackKey(welfareMenu, [setMenuOpen] { setMenuOpen(false); });
  if (isCommunityOffered()) {
    parts.setShown("btn_community", true);
    parts.click("btn_community", [] { vqInterface().call("oppo_enterCommunity"); });
  }
  // Friends can be invited only from a game. The reply sets the button's red dot.
  if (!mainController().isHall() && data().switches.isOn("btnShareFriends"))
    bar.performWithDelay([] { cmd("friend_invite_info"); }, 0.2);
  return bar;
}

Node& createBottomBar(Node& parent) {
  Node& bar = addBar(parent, "public/BottomBar.csb", Side::Left);
  Node& moreMenu = bar.child("iv_more_bg");
  // The empty key of btn_task makes bindBar() skip bindFeature(). The button still takes its place
  // in the row, but gets its click handler below.
  bindBar(bar, {{"btn_mail", "btnMail"},
                {"btn_task", ""},
                {"btn_rank", "btnRank"},
                {"btn_activity", "btnActivity"}});
  bindMenu(moreMenu, {{"btn_set", "btnSetting"},
                      {"btn_share", "btnShare"},
                      {"btn_custom", "btnCustomer"},
                      {"btn_code", "btnExchangeCode"}});
  const Parts parts(bar);
  parts.click("btn_task", SoundCue::Open, [] { hall().open("showTask"); });
  parts.click("btn_more", SoundCue::Open,
              ignoreDoubleTap([&moreMenu] { moreMenu.setVisible(!moreMenu.isVisible()); }));
  closeByBackKey(moreMenu, [&moreMenu] { moreMenu.setVisible(false); });
  return bar;
}
