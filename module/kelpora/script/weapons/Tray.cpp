#include "module/kelpora/script/weapons/Tray.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/ui/Control.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/guns/GunMenu.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/hud/HudButtons.h"
#include "module/kelpora/script/popup/PopupManager.h"
#include "module/kelpora/script/weapons/HeldWeapons.h"
#include "module/kelpora/script/weapons/SuperWeapon.h"
#include "module/kelpora/script/weapons/Torpedo.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr double kSlideSeconds = 0.2;
constexpr float kStep = 90;
constexpr size_t kLowerSlots = 10;  // slots in the lower row; the super weapons are above it

int64_t ownedAmount(int item) { return data().player.grow(item); }

// Whether this is little for a player with his highest cannon level.
bool isPoor(int64_t coins) {
  const int64_t level = ownedAmount(Grow::KELPORA_GROW_GUNMAX);
  return coins <= (level <= 1000   ? 100'000
                   : level <= 3000 ? 200'000
                   : level <= 5000 ? 400'000
                                   : 600'000);
}

}  // namespace

const std::vector<Tray::Slot>& Tray::slots() {
  constexpr const char *kTorpedo = "弹头", *kSuper = "超能武器";
  static const std::vector<Slot> all{
      {Slot::Aimed, Grow::TORPEDO_NEW_ID, 0, kTorpedo},
      {Slot::Aimed, Grow::TORPEDO_BRONDE_ID, Grow::BRONZE_FRAGMENTS_ID, kTorpedo},
      {Slot::Aimed, Grow::TORPEDO_SILVER_ID, Grow::SILVER_FRAGMENTS_ID, kTorpedo},
      {Slot::Aimed, Grow::TORPEDO_GOLD_ID, Grow::GOLD_FRAGMENTS_ID, kTorpedo},
      {Slot::Aimed, Grow::TORPEDO_POSEIDON_ID, Grow::SEAGOD_FRAGMENTS_ID, kTorpedo},
      {Slot::Aimed, Grow::TORPEDO_SUPRE, Grow::GODKING_FRAGMENTS_ID, kTorpedo},
      {Slot::Immediate, Grow::Nine_Thunder_Jade},
      {Slot::Immediate, Grow::Tonifying_God_stone},
      {Slot::Immediate, Grow::GOLDEN_CUDGEL_ID},
      {Slot::Immediate, Grow::YunLong_Jade},
      {Slot::Super, Grow::Super_Weapons_C, 0, kSuper},
      {Slot::Super, Grow::Super_Weapons_B, 0, kSuper},
      {Slot::Super, Grow::Super_Weapons_A, 0, kSuper},
      {Slot::Super, Grow::Super_Weapons_S, 0, kSuper}};
  return all;
}

Tray::Tray(Room& room) : room_(room) {
  addHudSide(*this, Corner::Right, "kelpora/res/weapons/Tray.csb");
  room.part<HudEdges>()->add(part("corner"), {Corner::Right, 4});
  size_t number = 0;
  for (const Slot& slot : slots()) add(slot, ++number);
  part("slots").setVisible(false);
  click("Button_shell", SoundCue::Open, [this] { slide(!isOut_); });
  click("Button_cancel", SoundCue::Open, [this] { room_.part<HeldWeapons>()->stopAiming(); });

  room.part<HeldWeapons>()->changed.connect(this, [this] { showAim(); });
  room.part<Trigger>()->touched.connect(this, [this] {
    if (openedByItself_) slide(false);
  });
  data().player.changed.connect(this, [this](int item) {
    const auto showsItem = [item](const Slot& slot) {
      return slot.item == item || slot.fragments == item;
    };
    if (std::ranges::any_of(slots(), showsItem)) updateCounts();
  });
  room.seatChanged.connect(this, [this](const SeatRecord& seat) {
    if (seat.isSelf) showHint();
  });
  updateCounts();
}

void Tray::add(const Slot& slot, size_t number) {
  const Node& pattern = part("Button_slot");
  Node& button = part("slots").addChild(pattern.clone());
  const bool isSuper = slot.use == Slot::Super;
  button.setName(isSuper ? "Button_shell_c" + std::to_string(number - kLowerSlots)
                         : "Button_shell_" + std::to_string(number));
  button.setVisible(true);
  buttons_.push_back(&button);
  Parts(part("slots")).click(button.getName(), SoundCue::Open, [this, &slot] { use(slot); });
}

// --- Contents ---

// If the player has no torpedo of a kind, its fragments are shown.
void Tray::updateCounts() {
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const Slot& slot = slots()[i];
    const bool showsFragments = slot.fragments && ownedAmount(slot.item) <= 0;
    const int shownItem = showsFragments ? slot.fragments : slot.item;
    const Parts parts(*buttons_[i]);
    parts.setPicture("Image_item", tables().items.picture(shownItem));
    parts.setText("Text_count", data().player.displayedCount(shownItem));
    parts.setText("Text_name", itemName(shownItem), 80);
    dynamic_cast<Control&>(*buttons_[i]).setBright(ownedAmount(shownItem) > 0);
  }
}

void Tray::slide(bool out) {
  if (std::exchange(isOut_, out) == out) return;
  stopAllActions();
  openedByItself_ = false;
  setIgnoresTouches(false);
  if (out) room_.part<GunMenu>()->close();
  part("slots").setVisible(true);
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const bool isSuper = slots()[i].use == Slot::Super;
    const Vec2 position = isSuper ? Vec2{-4 * kStep - kStep * float(i - kLowerSlots), 88}
                                  : Vec2{-kStep * float(i + 1), 0};
    Node& button = *buttons_[i];
    button.stopAllActions();
    if (isSuper) {
      button.setPosition(position);
      button.setVisible(false);
      if (out) button.runAction(sequence(wait(kSlideSeconds), show()));
    } else {
      button.setVisible(true);
      button.runAction(out ? sequence(moveTo(kSlideSeconds, position))
                           : sequence(moveTo(kSlideSeconds, {}), hide()));
    }
  }
}

void Tray::offer(const Value& gifts) {
  constexpr double kIgnoreSeconds = 1, kOpenSeconds = 4;
  constexpr int kOfferedItems[] = {Grow::TORPEDO_NEW_ID,      Grow::TORPEDO_BRONDE_ID,
                                   Grow::TORPEDO_SILVER_ID,   Grow::TORPEDO_GOLD_ID,
                                   Grow::TORPEDO_POSEIDON_ID, Grow::GOLDEN_CUDGEL_ID};
  const auto isOffered = [&](const Value& gift) {
    return std::ranges::count(kOfferedItems, gift["growId"].toInt()) > 0;
  };
  if (isOut_ || std::ranges::none_of(gifts, isOffered)) return;
  slide(true);
  openedByItself_ = true;
  tappedItem_ = 0;
  setIgnoresTouches(true);
  runAction(sequence(wait(kIgnoreSeconds), call([this] { setIgnoresTouches(false); }),
                     wait(kOpenSeconds - kIgnoreSeconds), call([this] { slide(false); })));
}

// If deaf, touches go through to the sea.
void Tray::setIgnoresTouches(bool ignores) {
  for (Node* button : buttons_) button->setTouchEnabled(!ignores);
}

void Tray::showAim() {
  using AimKind = HeldWeapons::AimKind;
  const AimKind aimed = room_.part<HeldWeapons>()->aimed();
  const bool isAiming = aimed == AimKind::Torpedo || aimed == AimKind::SuperWeapon;
  if (isAiming) {
    slide(false);
    room_.part<GunMenu>()->close();
  }
  setShown("Button_cancel", isAiming);
  setShown("Button_shell", !isAiming);
}

// A hint at the tray for a player who is running out of coins.
void Tray::showHint() {
  const SeatRecord* ownSeat = room_.ownSeat();
  const auto isUsable = [](const Slot& slot) {
    const bool isWeapon = slot.use == Slot::Aimed || slot.item == Grow::GOLDEN_CUDGEL_ID;
    const int64_t price =
        slot.fragments ? data().csv.getItem(slot.fragments)["spprice1"].toInt() : 0;
    return isWeapon &&
           (ownedAmount(slot.item) > 0 || (price && ownedAmount(slot.fragments) >= price));
  };
  const bool needsHint =
      ownSeat && isPoor(ownSeat->purse().shown()) && std::ranges::any_of(slots(), isUsable);
  Node& holder = part("Node_hint");
  if (!needsHint)
    holder.removeAllChildren();
  else if (holder.getChildren().empty())
    showEffect("trayHint", holder, {});
}

// --- Use ---

bool Tray::isConfirmed(const Slot& slot) {
  if (!openedByItself_ || std::exchange(tappedItem_, slot.item) == slot.item) return true;
  newTip("再次点击使用");
  return false;
}

void Tray::use(const Slot& slot) {
  if (!room_.ownSeat()) return;  // after a reconnect the player may have no seat yet
  if (slot.use == Slot::Super && !canUseSuper()) return;
  if (slot.use != Slot::Super && room_.part<HeldWeapons>()->warnIfAiming()) return;
  if (ownedAmount(slot.item) <= 0) {
    if (!slot.fragments)
      return newTip((slot.kindName ? slot.kindName : itemName(slot.item)) + "数量不足，无法使用");
    showPopup("popupDebrisSynthesis", slot.fragments);
    return;
  }
  if (slot.use == Slot::Aimed) return aimTorpedo(room_, slot.item);
  if (slot.use == Slot::Super) return chooseSuperWeapon(room_, slot.item);
  if (!isConfirmed(slot)) return;
  cmd("fish_use_torpedo", {{"torpedoTypeId", slot.item}, {"goldFishId", 0}});
  slide(false);
}

bool Tray::canUseSuper() const {
  using Weapon = SeatRecord::Weapon;
  const SeatRecord& ownSeat = *room_.ownSeat();
  if (ownSeat.runningProp) {
    newTip("炮台锁定中，暂时无法使用超能武器");
    return false;
  }
  if (room_.part<HeldWeapons>()->warnIfAiming()) return false;
  newTip(ownSeat.weapon.kind == Weapon::SkyGun  ? "鲲玩法时，不能使用超能武器技能"
         : ownSeat.weapon.kind == Weapon::Drill ? "钻头蟹玩法时，不能使用超能武器技能"
                                                : "");
  return !ownSeat.weapon;
}

REGISTER_ROOM_PART(Tray, RoomLayer::Hud, [](const Zone& zone) { return !zone.raceBullet; });
