/*
 * Builds a tray of item buttons at the right edge and sends a tap to the right action: aiming,
 * immediate use or the popup that combines fragments. The buttons are in the same order as
 * slots(), and the code goes from one to the other by index. Listeners keep the counts, the cancel
 * button and the hint up to date. The tray can also open itself after a gift. Then it closes after
 * a few seconds and asks for a second tap before it uses an item immediately.
 */
#include "module/kelpora/script/weapons/Tray.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/ui/Button.h"
#include "engine/ui/Control.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/room/HudButtons.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/weapons/EnergySkills.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/SuperWeapon.h"
#include "module/kelpora/script/weapons/Torpedo.h"
#include "module/public/script/utils/DoubleTap.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kSlideSeconds = 0.2;
constexpr float kSlotDistance = 90;
// Must equal the number of slots before the first super weapon: 6 torpedoes and 4 immediate items.
// Names and positions are calculated from it.
constexpr size_t kLowerSlotCount = 10;  // slots in the lower row; the super weapons are above it

int64_t ownedAmount(int itemId) { return data().player.count(itemId); }

// Whether this is little for a player with his highest cannon level.
bool isPoor(int64_t coins) {
  const int64_t maxCannonLevel = ownedAmount(Grow::KELPORA_GROW_GUNMAX);
  // The limits are inclusive: at level 3000 a player with 200,000 coins is poor, and at level 3001
  // the limit is 400,000.
  return coins <= (maxCannonLevel <= 1000   ? 100'000
                   : maxCannonLevel <= 3000 ? 200'000
                   : maxCannonLevel <= 5000 ? 400'000
                                            : 600'000);
}

}  // namespace

// The list is static, so the click handlers can keep references to its elements. The order decides
// the place in the tray, and the super weapons must come last. A fragment id of 0 means that the
// item can't be made from fragments.
const std::vector<Tray::Slot>& Tray::slots() {
  constexpr const char *kTorpedoName = "弹头", *kSuperWeaponName = "超能武器";
  static const std::vector<Slot> allSlots{
      {Slot::Torpedo, Grow::TORPEDO_NEW_ID, 0, kTorpedoName},
      {Slot::Torpedo, Grow::TORPEDO_BRONDE_ID, Grow::BRONZE_FRAGMENTS_ID, kTorpedoName},
      {Slot::Torpedo, Grow::TORPEDO_SILVER_ID, Grow::SILVER_FRAGMENTS_ID, kTorpedoName},
      {Slot::Torpedo, Grow::TORPEDO_GOLD_ID, Grow::GOLD_FRAGMENTS_ID, kTorpedoName},
      {Slot::Torpedo, Grow::TORPEDO_POSEIDON_ID, Grow::SEAGOD_FRAGMENTS_ID, kTorpedoName},
      {Slot::Torpedo, Grow::TORPEDO_SUPRE, Grow::GODKING_FRAGMENTS_ID, kTorpedoName},
      {Slot::Immediate, Grow::Nine_Thunder_Jade},
      {Slot::Immediate, Grow::Tonifying_God_stone},
      {Slot::Immediate, Grow::GOLDEN_CUDGEL_ID},
      {Slot::Immediate, Grow::YunLong_Jade},
      {Slot::SuperWeapon, Grow::Super_Weapons_C, 0, kSuperWeaponName},
      {Slot::SuperWeapon, Grow::Super_Weapons_B, 0, kSuperWeaponName},
      {Slot::SuperWeapon, Grow::Super_Weapons_A, 0, kSuperWeaponName},
      {Slot::SuperWeapon, Grow::Super_Weapons_S, 0, kSuperWeaponName}};
  return allSlots;
}

Tray::Tray(Room& room) : room_(room) {
  addHudLayout(*this, Side::Right, "kelpora/res/weapons/Tray.csb");
  room.part<HudEdges>()->placeAtEdge(part("corner"), {Side::Right, 4});
  size_t slotNumber = 0;
  for (const Slot& slot : slots()) addSlot(slot, ++slotNumber);
  part("slots").setVisible(false);
  click("Button_shell", SoundCue::Open, ignoreDoubleTap([this] { setOpen(!isOpen_); }));
  // A tap on the name is passed on to the button, so it goes through the same filter for double
  // taps.
  click("Button_shell/Text_name", SoundCue::None, [this] { part<Button>("Button_shell").click(); });
  click("Button_cancel", SoundCue::Open, [this] { room_.part<HeldWeapons>()->stopAiming(); });

  room.part<HeldWeapons>()->changed.connect(this, [this] { updateCancelButton(); });
  room.part<Trigger>()->touched.connect(this, [this](Vec2) {
    // A touch on the sea closes a tray that opened itself. One that the player has opened stays.
    if (openedByItself_) setOpen(false);
  });
  data().player.changed.connect(this, [this](int itemId) {
    const auto showsItem = [itemId](const Slot& slot) {
      // The fragments matter too, because a slot can show them instead of the item.
      return slot.itemId == itemId || slot.fragmentId == itemId;
    };
    if (std::ranges::any_of(slots(), showsItem)) updateCounts();
  });
  room.seatChanged.connect(this, [this](const SeatRecord& seat) {
    if (seat.isSelf) updateHint();
  });
  updateCounts();
}

void Tray::addSlot(const Slot& slot, size_t slotNumber) {
  const Node& slotTemplate = part("Button_slot");
  Node& button = part("slots").addChild(slotTemplate.clone());
  const bool isSuperWeapon = slot.kind == Slot::SuperWeapon;
  // The numbers start at 1. Slot 10 becomes "Button_shell_10" and slot 11 "Button_shell_c1". The
  // click below finds the button by this name, so it must be unique.
  button.setName(isSuperWeapon ? "Button_shell_c" + std::to_string(slotNumber - kLowerSlotCount)
                               : "Button_shell_" + std::to_string(slotNumber));
  button.setVisible(true);
  buttons_.push_back(&button);
  Parts(part("slots")).click(button.getName(), SoundCue::Open, [this, &slot] { use(slot); });
}

// --- Contents ---

// If the player has no torpedo of a kind, its fragments are shown.
void Tray::updateCounts() {
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const Slot& slot = slots()[i];
    // Fragments are shown even if the player has none of them, and then the slot is dimmed.
    const bool showsFragments = slot.fragmentId && ownedAmount(slot.itemId) <= 0;
    const int shownItemId = showsFragments ? slot.fragmentId : slot.itemId;
    const Parts parts(*buttons_[i]);
    parts.setPicture("Image_item", tables().items.picture(shownItemId));
    parts.setText("Text_count", data().player.displayedCount(shownItemId));
    parts.setText("Text_name", itemName(shownItemId), 80);
    // A dimmed button still takes taps: use then explains what is missing or opens the popup.
    dynamic_cast<Control&>(*buttons_[i]).setBright(ownedAmount(shownItemId) > 0);
  }
}

void Tray::setOpen(bool isOpen) {
  // A call that changes nothing must not restart the animations or stop the timer of a tray that
  // opened itself.
  if (std::exchange(isOpen_, isOpen) == isOpen) return;
  // Stops the timer from openForGifts, which could otherwise close a tray that the player has
  // opened since. That timer would also have enabled the touches again, so this is done here.
  stopAllActions();
  openedByItself_ = false;
  setIgnoresTouches(false);
  if (isOpen) {
    room_.part<GunMenu>()->close();
    room_.part<EnergySkills>()->setOpen(false);
  }
  part("slots").setVisible(true);
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const bool isSuperWeapon = slots()[i].kind == Slot::SuperWeapon;
    // The lower row runs from x = -90 to -900. The super weapons stand above it, from x = -360 to
    // -630.
    const Vec2 position =
        isSuperWeapon ? Vec2{-4 * kSlotDistance - kSlotDistance * float(i - kLowerSlotCount), 88}
                      : Vec2{-kSlotDistance * float(i + 1), 0};
    Node& button = *buttons_[i];
    // Without this, the hiding at the end of an earlier slide could still strike after the tray
    // was opened again.
    button.stopAllActions();
    // The super weapons don't slide. They appear when the lower row has arrived and vanish at once
    // on closing.
    if (isSuperWeapon) {
      button.setPosition(position);
      button.setVisible(false);
      if (isOpen) button.runAction(sequence(wait(kSlideSeconds), show()));
    } else {
      button.setVisible(true);
      button.runAction(isOpen ? sequence(moveTo(kSlideSeconds, position))
                              : sequence(moveTo(kSlideSeconds, {}), hide()));
    }
  }
}

void Tray::openForGifts(const Value& items) {
  constexpr double kIgnoreSeconds = 1, kOpenSeconds = 4;
  constexpr int kTrayOpeningIds[] = {Grow::TORPEDO_NEW_ID,      Grow::TORPEDO_BRONDE_ID,
                                     Grow::TORPEDO_SILVER_ID,   Grow::TORPEDO_GOLD_ID,
                                     Grow::TORPEDO_POSEIDON_ID, Grow::GOLDEN_CUDGEL_ID};
  const auto opensTray = [&](const Value& item) {
    return std::ranges::count(kTrayOpeningIds, item["growId"].toInt()) > 0;
  };
  // A tray that is already open is left alone, so the player's own choice isn't put on a timer.
  if (isOpen_ || std::ranges::none_of(items, opensTray)) return;
  setOpen(true);
  // These three steps must follow setOpen, which resets the flag and enables the touches. With the
  // tapped item at 0, the first tap asks for a confirmation.
  openedByItself_ = true;
  tappedItemId_ = 0;
  setIgnoresTouches(true);
  // Touches are ignored for 1 second, so that a player who is shooting doesn't hit an item by
  // accident. The tray closes 3 seconds later, 4 after it opened.
  runAction(sequence(wait(kIgnoreSeconds), call([this] { setIgnoresTouches(false); }),
                     wait(kOpenSeconds - kIgnoreSeconds), call([this] { setOpen(false); })));
}

// If it ignores touches, they go through to the sea.
void Tray::setIgnoresTouches(bool ignores) {
  for (Node* button : buttons_) button->setTouchEnabled(!ignores);
}

void Tray::updateCancelButton() {
  using AimKind = HeldWeapons::AimKind;
  const AimKind aimKind = room_.part<HeldWeapons>()->aimKind();
  // Other kinds of aiming don't change the buttons here.
  const bool isAiming = aimKind == AimKind::Torpedo || aimKind == AimKind::SuperWeapon;
  if (isAiming) {
    setOpen(false);
    room_.part<GunMenu>()->close();
  }
  setShown("Button_cancel", isAiming);
  setShown("Button_shell", !isAiming);
}

// A hint at the tray for a player who is running out of coins.
void Tray::updateHint() {
  const SeatRecord* ownSeat = room_.ownSeat();
  const auto isUsable = [](const Slot& slot) {
    // Super weapons and the other immediate items don't lead to a hint.
    const bool isWeapon = slot.kind == Slot::Torpedo || slot.itemId == Grow::GOLDEN_CUDGEL_ID;
    const int64_t fragmentsPerItem =
        slot.fragmentId ? data().csv.getItem(slot.fragmentId)["spprice1"].toInt() : 0;
    // Enough fragments for one item count as well: at a price of 10, a player with 10 fragments
    // gets the hint. A price of 0 never counts.
    return isWeapon && (ownedAmount(slot.itemId) > 0 ||
                        (fragmentsPerItem && ownedAmount(slot.fragmentId) >= fragmentsPerItem));
  };
  const bool needsHint =
      ownSeat && isPoor(ownSeat->purse().shownAmount()) && std::ranges::any_of(slots(), isUsable);
  Node& hintNode = part("Node_hint");
  if (!needsHint)
    hintNode.removeAllChildren();
  else if (hintNode.getChildren().empty())
    showEffect("trayHint", hintNode, {});
}

// --- Use ---

bool Tray::isConfirmed(const Slot& slot) {
  // In a tray that opened itself, an item must be tapped twice in a row. Taps on A, B and B use B;
  // the change from A to B starts again.
  if (!openedByItself_ || std::exchange(tappedItemId_, slot.itemId) == slot.itemId) return true;
  newTip("再次点击使用");
  return false;
}

void Tray::use(const Slot& slot) {
  if (!room_.ownSeat()) return;  // after a reconnect the player may have no seat yet
  // canUseSuperWeapon also checks whether the player is aiming, so the next line leaves super
  // weapons out and the warning isn't shown twice.
  if (slot.kind == Slot::SuperWeapon && !canUseSuperWeapon()) return;
  if (slot.kind != Slot::SuperWeapon && room_.part<HeldWeapons>()->warnIfAiming()) return;
  if (ownedAmount(slot.itemId) <= 0) {
    // Without a name for the kind, the message uses the name of the item.
    if (!slot.fragmentId)
      return newTip((slot.kindName ? slot.kindName : itemName(slot.itemId)) + "数量不足，无法使用");
    showPopup("popupDebrisSynthesis", slot.fragmentId);
    return;
  }
  // This only starts the aiming. The item is spent when the server confirms the shot.
  if (slot.kind == Slot::Torpedo) return aimTorpedo(room_, slot.itemId);
  if (slot.kind == Slot::SuperWeapon) return aimSuperWeapon(room_, slot.itemId);
  if (!isConfirmed(slot)) return;
  // There is no target fish, so its id is 0.
  cmd("fish_use_torpedo", {{"torpedoTypeId", slot.itemId}, {"goldFishId", 0}});
  setOpen(false);
}

// Needs an own seat, which use has checked before.
bool Tray::canUseSuperWeapon() const {
  using Weapon = SeatRecord::Weapon;
  const SeatRecord& ownSeat = *room_.ownSeat();
  if (ownSeat.runningPropId) {
    newTip("炮台锁定中，暂时无法使用超能武器");
    return false;
  }
  if (room_.part<HeldWeapons>()->warnIfAiming()) return false;
  newTip(ownSeat.specialWeapon.kind == Weapon::SkyGun  ? "鲲玩法时，不能使用超能武器技能"
         : ownSeat.specialWeapon.kind == Weapon::Drill ? "钻头蟹玩法时，不能使用超能武器技能"
                                                       : "");
  // Any special weapon at the seat blocks a new one, also a super weapon that is still in use.
  return !ownSeat.specialWeapon;
}

// Zones with a raceBulletId have no tray.
REGISTER_ROOM_PART(Tray, RoomLayer::Hud, [](const Zone& zone) { return !zone.raceBulletId; });
