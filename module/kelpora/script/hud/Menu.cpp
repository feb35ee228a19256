// The menu of a room: help, settings and exit slide in from the right. Next to it is a button for
// unread mail. The back key leaves the room, too, but first it cancels the aiming.
#include "engine/node/Actions.h"
#include "engine/ui/Button.h"
#include "module/game/sound/SoundManager.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/HudButtons.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/DoubleTap.h"

namespace {

// The constructor fills the row with the buttons for this zone, and the final width decides where
// the open row stops. toggle() then moves the row between that place and kClosedX.
class Menu : public PartsNode {
 public:
  explicit Menu(Room& room) {
    constexpr float kButtonWidth = 54, kButtonScale = 0.66f, kRightX = 1121;
    addHudLayout(*this, Side::Right, "kelpora/res/hud/Menu.csb");
    HudEdges& edges = *room.part<HudEdges>();
    edges.placeAtEdge(part("Button_menu"), {Side::Right, 1});
    edges.placeAtEdge(part("Button_mail"), {Side::Right, 2, 2});
    Node& row = part("Image_menu");
    float rowWidth = 4;
    for (HudButton button : hudButtons(HudButton::Menu, room.zone)) {
      // While the row slides, its buttons don't react. The callback holds its own copy of the
      // former function, taken before the new one is assigned; otherwise it would end up calling
      // itself.
      button.open = [&row, open = button.open] {
        if (!row.actionCount()) open();
      };
      createHudButton(row, button, {rowWidth + kButtonWidth / 2, 32}).setScale(kButtonScale);
      rowWidth += kButtonWidth;
    }
    // Three buttons make the row 4 + 3 * 54 + 4 = 170 wide, and openX_ becomes 1121 - 170 = 951. A
    // longer row opens further to the left.
    row.setContentSize({rowWidth + 4, row.getContentSize().height});
    openX_ = kRightX - row.getContentSize().width;
    click("Button_menu", SoundCue::Open, ignoreDoubleTap([this] { toggle(); }));
    click("Button_mail", SoundCue::Open, [] { hall().open("showMail"); });
    // Which key has changed doesn't matter: the button needs both the switch and the red state, so
    // both are read again. The direct call below sets the first state.
    const auto refresh = [this](std::string_view) {
      const char* kMailFeature = "btnMail";
      setShown("Button_mail",
               data().switches.isOn(kMailFeature) && redManager().getRedStateWithKey(kMailFeature));
    };
    data().switches.changed.connect(this, refresh);
    redManager().changed.connect(this, refresh);
    refresh({});
    room.backPressed.connect(this, [&weapons = *room.part<HeldWeapons>()] {
      if (weapons.aimKind() != HeldWeapons::AimKind::Nothing) return weapons.stopAiming();
      showPopup("leavegame");
    });
  }

 private:
  void toggle() {
    constexpr double kSlideSeconds = 0.2;
    constexpr float kClosedX = 1320;
    Node& row = part("Image_menu");
    // A second tap during the slide would flip isOpen_ and start another move from halfway, so it
    // is ignored.
    if (row.actionCount()) return;
    isOpen_ = !isOpen_;
    part<Button>("Button_menu").setPictures(isOpen_ ? "gameUI/gd.png" : "gameUI/gd1.png");
    const float y = row.getPositionY();
    if (isOpen_) {
      // The row may still be where the layout has put it, so opening starts from kClosedX
      // explicitly. It is shown before it moves in, and hidden only after it has moved out.
      row.setPositionX(kClosedX);
      row.runAction(sequence(show(), moveTo(kSlideSeconds, {openX_, y})));
    } else {
      row.runAction(sequence(moveTo(kSlideSeconds, {kClosedX, y}), hide()));
    }
  }

  float openX_ = 0;
  bool isOpen_ = false;
};
REGISTER_ROOM_PART(Menu, RoomLayer::Hud);

// Returns a value so that a constant can be initialized with it. That registers the button during
// static initialization, before a Menu asks for the list.
bool addToMenu(int order, const char* name, const char* picture, std::function<void()> open) {
  return registerHudButton({.name = name,
                            .picture = picture,
                            .open = std::move(open),
                            .group = HudButton::Menu,
                            .order = order});
}

const bool isHelpButtonAdded =
    addToMenu(1, "Button_help", "gameUI/help.png", [] { showPopup("popupbaike"); });
const bool isSettingsButtonAdded =
    addToMenu(2, "Button_set", "public/btn_set.png", [] { showPopup("popupsetting", true); });
// Leads to the same popup as the back key, but with a sound and without regard to the aiming.
const bool isBackButtonAdded = addToMenu(3, "Button_back", "gameUI/back.png", [] {
  soundManager().playEffect("public/res/audio/exit_game.mp3");
  showPopup("leavegame");
});

const bool isShopButtonAdded = registerHudButton({.name = "Button_coin",
                                                  .picture = "public/btn_mall.png",
                                                  .text = "商城",
                                                  .open = [] { hall().open("showShop"); },
                                                  .place = {Side::Right, 1, 2},
                                                  .feature = "btnMall"});

// Windows that only some zones have.
const bool isWelfareButtonAdded =
    registerHudButton({.name = "Button_new",
                       .picture = "gameUI/newWelfare.png",
                       .text = "新手福利",
                       .open = [] { showPopup("NewWelfare"); },
                       .place = {Side::Left, 3},
                       .isInZone = [](const Zone& zone) { return zone.hasNewcomerExtras; }});
// Has the same place as the button for newcomers above, so a zone should meet just one of the two
// conditions.
const bool isChallengeButtonAdded =
    registerHudButton({.name = "Button_meiritiaozhan",
                       .picture = "gameUI/dailyChallenge.png",
                       .text = "每日挑战",
                       .open = [] { showPopup("DailyChallenges"); },
                       .place = {Side::Left, 3},
                       .isInZone = [](const Zone& zone) { return zone.isCouponZone; }});

}  // namespace
