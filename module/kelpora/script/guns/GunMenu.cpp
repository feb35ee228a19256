/*
 * Opens and closes the buttons at the player's own gun and passes their clicks on to Guns or to
 * the skin window. Taps, touches on the field and changes of seat all end in toggle() or close(),
 * and the node's visibility is the only record of whether the menu is open.
 */
#include "module/kelpora/script/guns/GunMenu.h"

#include "engine/layout/Layout.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/DoubleTap.h"

GunMenu::GunMenu(Room& room) : room_(room) {
  addChild(loadLayout("kelpora/res/guns/GunMenu.csb"));
  close();
  Guns& guns = *room.part<Guns>();
  guns.ownGunTapped.connect(this, ignoreDoubleTap([this] { toggle(); }));
  room.part<Trigger>()->touched.connect(this, [this](Vec2) { close(); });
  // The menu opens by itself when the player sits down.
  room.playerSeated.connect(this, [this](const SeatRecord& player) {
    // `wasShown_` is set only for the player's own seat, so sitting down again doesn't reopen the
    // menu.
    if (player.isSelf && !std::exchange(wasShown_, true)) toggle();
  });
  room.playerLeft.connect(this, [this](int) {
    if (!room_.ownSeat()) close();
  });
  const Parts parts(*this);
  parts.click("Button_skin", SoundCue::Open, [this] {
    close();
    showPopup("skin");
  });
  for (const char* button : {"Button_auto", "Button_stop"})
    parts.click(button, SoundCue::Open, [this, &guns] {
      guns.toggleAutoFire();
      if (guns.isAutoFireOn) close();
    });
  // `isAutoFireOn` is a plain field without a signal, so the buttons are matched to it every
  // frame.
  scheduleUpdate([this](double) { updateAutoFireButtons(); });
}

void GunMenu::toggle() {
  const SeatRecord* ownSeat = room_.ownSeat();
  // Without an own seat there is no gun to place the buttons at.
  if (!ownSeat || isVisible()) return close();
  Parts(*this).part("Node_buttons").setPosition(room_.fieldView.gunFoot(ownSeat->seatNumber));
  setVisible(true);
  updateAutoFireButtons();
  opened();
}

void GunMenu::updateAutoFireButtons() {
  const bool isOn = room_.part<Guns>()->isAutoFireOn;
  const Parts parts(*this);
  parts.setShown("Button_auto", !isOn);
  parts.setShown("Button_stop", isOn);
}

REGISTER_ROOM_PART(GunMenu, RoomLayer::Drops);
