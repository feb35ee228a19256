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

constexpr double kSlide = 0.2;
constexpr float kStep = 90;
constexpr size_t kFlat = 10;  // slots in the lower row; the super weapons are above it

int64_t ownCount(int item) { return data().player.grow(item); }

// Whether this is little for a player with his highest cannon level.
bool isPoor(int64_t coins) {
  const int64_t level = ownCount(Grow::KELPORA_GROW_GUNMAX);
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
      {Slot::AtOnce, Grow::Nine_Thunder_Jade},
      {Slot::AtOnce, Grow::Tonifying_God_stone},
      {Slot::AtOnce, Grow::GOLDEN_CUDGEL_ID},
      {Slot::AtOnce, Grow::YunLong_Jade},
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
    if (isOffer_) slide(false);
  });
  data().player.changed.connect(this, [this](int item) {
    const auto holds = [item](const Slot& slot) {
      return slot.item == item || slot.fragments == item;
    };
    if (std::ranges::any_of(slots(), holds)) count();
  });
  room.seatChanged.connect(this, [this](const SeatRecord& seat) {
    if (seat.isSelf) showHint();
  });
  count();
}

void Tray::add(const Slot& slot, size_t number) {
  const Node& pattern = part("Button_slot");
  Node& button = part("slots").addChild(pattern.clone());
  const bool isSuper = slot.use == Slot::Super;
  button.setName(isSuper ? "Button_shell_c" + std::to_string(number - kFlat)
                         : "Button_shell_" + std::to_string(number));
  button.setVisible(true);
  buttons_.push_back(&button);
  Parts(part("slots")).click(button.getName(), SoundCue::Open, [this, &slot] { use(slot); });
}

// --- Contents ---

// If the player has no torpedo of a kind, its fragments are shown.
void Tray::count() {
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const Slot& slot = slots()[i];
    const bool inParts = slot.fragments && ownCount(slot.item) <= 0;
    const int shown = inParts ? slot.fragments : slot.item;
    const Parts parts(*buttons_[i]);
    parts.setPicture("Image_item", tables().items.picture(shown));
    parts.setText("Text_count", data().player.displayedCount(shown));
    parts.setText("Text_name", itemName(shown), 80);
    dynamic_cast<Control&>(*buttons_[i]).setBright(ownCount(shown) > 0);
  }
}

void Tray::slide(bool out) {
  if (std::exchange(isOut_, out) == out) return;
  stopAllActions();
  isOffer_ = false;
  setDeaf(false);
  if (out) room_.part<GunMenu>()->close();
  part("slots").setVisible(true);
  for (size_t i = 0; i < buttons_.size(); ++i) {
    const bool isSuper = slots()[i].use == Slot::Super;
    const Vec2 place =
        isSuper ? Vec2{-4 * kStep - kStep * float(i - kFlat), 88} : Vec2{-kStep * float(i + 1), 0};
    Node& button = *buttons_[i];
    button.stopAllActions();
    if (isSuper) {
      button.setPosition(place);
      button.setVisible(false);
      if (out) button.runAction(sequence(wait(kSlide), show()));
    } else {
      button.setVisible(true);
      button.runAction(out ? sequence(moveTo(kSlide, place))
                           : sequence(moveTo(kSlide, {}), hide()));
    }
  }
}

void Tray::offer(const Value& gifts) {
  constexpr double kDeaf = 1, kStays = 4;
  constexpr int kShown[] = {Grow::TORPEDO_NEW_ID,      Grow::TORPEDO_BRONDE_ID,
                            Grow::TORPEDO_SILVER_ID,   Grow::TORPEDO_GOLD_ID,
                            Grow::TORPEDO_POSEIDON_ID, Grow::GOLDEN_CUDGEL_ID};
  const auto isShown = [&](const Value& gift) {
    return std::ranges::count(kShown, gift["growId"].toInt()) > 0;
  };
  if (isOut_ || std::ranges::none_of(gifts, isShown)) return;
  slide(true);
  isOffer_ = true;
  tapped_ = 0;
  setDeaf(true);
  runAction(sequence(wait(kDeaf), call([this] { setDeaf(false); }), wait(kStays - kDeaf),
                     call([this] { slide(false); })));
}

// If deaf, touches go through to the sea.
void Tray::setDeaf(bool deaf) {
  for (Node* button : buttons_) button->setTouchEnabled(!deaf);
}

void Tray::showAim() {
  using What = HeldWeapons::AimKind;
  const What aimed = room_.part<HeldWeapons>()->aimed();
  const bool isAiming = aimed == What::Torpedo || aimed == What::SuperWeapon;
  if (isAiming) {
    slide(false);
    room_.part<GunMenu>()->close();
  }
  setShown("Button_cancel", isAiming);
  setShown("Button_shell", !isAiming);
}

// A hint at the tray for a player who is running out of coins.
void Tray::showHint() {
  const SeatRecord* own = room_.ownSeat();
  const auto isOfUse = [](const Slot& slot) {
    const bool isWeapon = slot.use == Slot::Aimed || slot.item == Grow::GOLDEN_CUDGEL_ID;
    const int64_t price =
        slot.fragments ? data().csv.getItem(slot.fragments)["spprice1"].toInt() : 0;
    return isWeapon && (ownCount(slot.item) > 0 || (price && ownCount(slot.fragments) >= price));
  };
  const bool hint = own && isPoor(own->purse().shown()) && std::ranges::any_of(slots(), isOfUse);
  Node& holder = part("Node_hint");
  if (!hint)
    holder.removeAllChildren();
  else if (holder.getChildren().empty())
    showEffect("trayHint", holder, {});
}

// --- Use ---

bool Tray::isMeant(const Slot& slot) {
  if (!isOffer_ || std::exchange(tapped_, slot.item) == slot.item) return true;
  newTip("再次点击使用");
  return false;
}

void Tray::use(const Slot& slot) {
  if (!room_.ownSeat()) return;  // after a reconnect the player may have no seat yet
  if (slot.use == Slot::Super && !mayUseSuper()) return;
  if (slot.use != Slot::Super && room_.part<HeldWeapons>()->warnIfAiming()) return;
  if (ownCount(slot.item) <= 0) {
    if (!slot.fragments)
      return newTip((slot.kind ? slot.kind : itemName(slot.item)) + "数量不足，无法使用");
    showPopup("popupDebrisSynthesis", slot.fragments);
    return;
  }
  if (slot.use == Slot::Aimed) return aimTorpedo(room_, slot.item);
  if (slot.use == Slot::Super) return chooseSuperWeapon(room_, slot.item);
  if (!isMeant(slot)) return;
  cmd("fish_use_torpedo", {{"torpedoTypeId", slot.item}, {"goldFishId", 0}});
  slide(false);
}

bool Tray::mayUseSuper() const {
  using Weapon = SeatRecord::Weapon;
  const SeatRecord& own = *room_.ownSeat();
  if (own.runningProp) {
    newTip("炮台锁定中，暂时无法使用超能武器");
    return false;
  }
  if (room_.part<HeldWeapons>()->warnIfAiming()) return false;
  newTip(own.weapon.kind == Weapon::SkyGun  ? "鲲玩法时，不能使用超能武器技能"
         : own.weapon.kind == Weapon::Drill ? "钻头蟹玩法时，不能使用超能武器技能"
                                            : "");
  return !own.weapon;
}

REGISTER_ROOM_PART(Tray, RoomLayer::Hud, [](const Zone& zone) { return !zone.raceBullet; });
