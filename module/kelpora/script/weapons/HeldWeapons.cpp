/*
 * Manages the special weapon of each seat with its queue, and the one thing that the player aims
 * with his next touch. arm() puts a weapon into the queue, beginWeapon() makes it the current one,
 * setFired() marks the server's shot, and disarm() or the countdown in advance() moves on to the
 * next. The data is split: the current weapon is in the seat's record, while its node and the
 * queue are in seatWeapons_, so both must change together. Aiming takes over the trigger's touches
 * from startAiming() until stopAiming().
 */
#include "module/kelpora/script/weapons/HeldWeapons.h"

#include <algorithm>

#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr double kReplyTimeout = 10;
// In the order of AimKind, because warnIfAiming() uses the kind as the index.
constexpr const char* kAimingTips[] = {"", "正在使用海神之钩", "正在使用雷神之怒",
                                       "正在使用弹头技能", "正在使用超能武器技能"};

bool awaitsTouch(const SeatRecord::Weapon& weapon) {  // a super weapon that waits for its touch
  return weapon.kind == SeatRecord::Weapon::SuperWeapon && !weapon.isFired;
}

}  // namespace

// A reconnect creates a new room. The server then sends the weapons that players still hold.
HeldWeapons::HeldWeapons(Room& room) : room_(room) {
  // arm() would otherwise take a weapon that is sent again for a duplicate and ignore it, leaving
  // it without its node.
  for (SeatRecord& seat : room.roomData.seats) seat.specialWeapon = {};
  room.cleared.connect(this, [this] {
    if (room_.awaitsState()) resetAfterBackground();
  });
  room.playerLeft.connect(this, [this](int seatNumber) {
    clearSeat(seatNumber);
    if (!room_.ownSeat()) stopAiming();
  });
  scheduleUpdate([this](double seconds) { advance(seconds); });
}

void HeldWeapons::clearSeat(int seatNumber) {
  SeatWeapons& weapons = seatWeapons_.at(size_t(seatNumber));
  // The nodes are children of this node, so dropping the references alone would leave them on the
  // screen. The figures are weak references and may already be gone.
  for (const auto& figure : weapons.figures)
    if (figure) figure->removeFromParent();
  removeWaitingWeapons(weapons, [](const HeldWeapon&) { return true; });
  if (weapons.currentNode) weapons.currentNode->removeFromParent();
  weapons = {};
}

void HeldWeapons::advance(double seconds) {
  replySecondsLeft_ = std::max(0., replySecondsLeft_ - seconds);
  for (SeatRecord& seat : room_.roomData.seats) {
    // The place in the array must equal the seat number, because disarm() finds the same weapons
    // through seatNumber.
    SeatWeapons& weapons = seatWeapons_.at(size_t(&seat - room_.roomData.seats.data()));
    // Waiting weapons lose time too and can expire before their turn. They are handled before the
    // current weapon, so that disarm() can't switch to one whose time has just run out.
    for (HeldWeapon& heldWeapon : weapons.waitingWeapons) heldWeapon.weapon.secondsLeft -= seconds;
    removeWaitingWeapons(
        weapons, [](const HeldWeapon& heldWeapon) { return heldWeapon.weapon.secondsLeft <= 0; });
    if (seat.specialWeapon && (seat.specialWeapon.secondsLeft -= seconds) <= 0)
      disarm(seat, seat.specialWeapon);
  }
}

// The program was in the background. This cancels the aiming. The server sends the player's sky gun
// again.
void HeldWeapons::resetAfterBackground() {
  stopAiming();
  SeatRecord* ownSeat = room_.ownSeat();
  if (ownSeat && ownSeat->specialWeapon.kind == Weapon::SkyGun)
    disarm(*ownSeat, ownSeat->specialWeapon);
}

// --- Weapons ---

void HeldWeapons::arm(SeatRecord& seat, const Weapon& weapon, std::function<void(Node&)> fillNode) {
  SeatWeapons& weapons = weaponsOf(seat);
  const auto isDuplicate = [&](const HeldWeapon& heldWeapon) {
    return heldWeapon.weapon.isSame(weapon);
  };
  if (seat.specialWeapon.isSame(weapon) || std::ranges::any_of(weapons.waitingWeapons, isDuplicate))
    return;
  // A super weapon that is still waiting for its touch gives way to the new weapon. On the
  // player's own seat this goes through stopAiming(), so that `onEnd` of the aiming runs.
  if (awaitsTouch(seat.specialWeapon))
    seat.isSelf ? stopAiming() : disarm(seat, seat.specialWeapon);
  const HeldWeapon heldWeapon{weapon, make<Node>()};
  addChild(heldWeapon.node);
  heldWeapon.node->setVisible(false);
  // Runs right away, even if the weapon has to wait; the node just stays hidden until
  // beginWeapon().
  if (fillNode) fillNode(*heldWeapon.node);
  // Once fired, a sky gun has lost its node in setFired(), and it can't be put back into the
  // queue.
  const bool canSkyGunWait =
      seat.specialWeapon.kind == Weapon::SkyGun && !seat.specialWeapon.isFired;
  if (weapon.kind == Weapon::Drill && canSkyGunWait) {
    weapons.currentNode->setVisible(false);
    // The sky gun goes to the front first and the drill before it, so a queue [A] becomes [drill,
    // sky gun, A]. Taking the node out of currentNode matters: switchToNextWeapon() below would
    // otherwise remove it, and the sky gun would return without its buttons.
    weapons.waitingWeapons.push_front(
        {std::exchange(seat.specialWeapon, {}), std::exchange(weapons.currentNode, nullptr)});
    weapons.waitingWeapons.push_front(heldWeapon);
  } else {
    weapons.waitingWeapons.push_back(heldWeapon);
  }
  if (!seat.specialWeapon) switchToNextWeapon(seat);
}

void HeldWeapons::beginWeapon(SeatRecord& seat, const HeldWeapon& heldWeapon) {
  seat.specialWeapon = heldWeapon.weapon;
  // A drill or a sky gun ends the running prop and the auto-fire. A super weapon leaves them as
  // they are.
  if (seat.specialWeapon.kind != Weapon::SuperWeapon) {
    seat.runningPropId = 0;
    seat.propSecondsLeft = 0;
    if (seat.isSelf) room_.part<Guns>()->isAutoFireOn = false;
  }
  weaponsOf(seat).currentNode = heldWeapon.node;
  heldWeapon.node->setVisible(true);
}

void HeldWeapons::removeWaitingWeapons(SeatWeapons& weapons, const Condition& shouldRemove) {
  std::erase_if(weapons.waitingWeapons, [&](const HeldWeapon& heldWeapon) {
    const bool isRemoved = shouldRemove(heldWeapon);
    if (isRemoved) heldWeapon.node->removeFromParent();
    return isRemoved;
  });
}

void HeldWeapons::setFired(SeatRecord& seat, const Weapon& weapon) {
  seat.lastShotAt = VQTimeUtil::getCurrentServerTime();
  // The server may report the shot of a weapon that is still waiting here. It must leave the
  // queue, or it would be offered again.
  removeWaitingWeapons(weaponsOf(seat), [&](const HeldWeapon& heldWeapon) {
    return heldWeapon.weapon.isSame(weapon);
  });
  // A held weapon without an id accepts any shot of its kind. With id 5, a report for id 7 is
  // ignored.
  if (seat.specialWeapon.kind != weapon.kind ||
      (seat.specialWeapon.id && seat.specialWeapon.id != weapon.id))
    return;
  if (const auto node = std::exchange(weaponsOf(seat).currentNode, nullptr))
    node->removeFromParent();
  // The seat keeps the fired weapon, with the time from the report, until disarm() is called or
  // that time runs out. So the next one doesn't begin yet.
  seat.specialWeapon = weapon;
  seat.specialWeapon.isFired = true;
  emitChanges(seat);
}

void HeldWeapons::disarm(SeatRecord& seat, const Weapon& weapon) {
  removeWaitingWeapons(weaponsOf(seat), [&](const HeldWeapon& heldWeapon) {
    return heldWeapon.weapon.isSame(weapon);
  });
  // `weapon` may refer to seat.specialWeapon itself, as in the calls from advance(), so it must
  // not be read after this switch.
  if (seat.specialWeapon.isSame(weapon)) switchToNextWeapon(seat);
}

// Also used by arm() to begin the first weapon when the seat has none. Listeners are told once,
// after the new weapon is in place, and also if the queue was empty and the seat is back to its
// gun.
void HeldWeapons::switchToNextWeapon(SeatRecord& seat) {
  SeatWeapons& weapons = weaponsOf(seat);
  if (const auto node = std::exchange(weapons.currentNode, nullptr)) node->removeFromParent();
  seat.specialWeapon = {};
  if (!weapons.waitingWeapons.empty()) {
    const HeldWeapon nextWeapon = std::move(weapons.waitingWeapons.front());
    weapons.waitingWeapons.pop_front();
    beginWeapon(seat, nextWeapon);
  }
  emitChanges(seat);
}

void HeldWeapons::emitChanges(SeatRecord& seat) {
  room_.seatChanged(seat);
  if (seat.isSelf) changed();
}

void HeldWeapons::setWeaponFigure(int seatNumber, Weapon::Kind kind, Node& figure) {
  removeWeaponFigure(seatNumber, kind);
  // Held weakly, so a figure may remove itself at the end of its animation without telling this
  // class.
  seatWeapons_.at(size_t(seatNumber)).figures[kind] = Weak(&figure);
}

void HeldWeapons::removeWeaponFigure(int seatNumber, Weapon::Kind kind) {
  if (Node* previousFigure = weaponFigure(seatNumber, kind)) previousFigure->removeFromParent();
}

bool HeldWeapons::blocksProps() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  return ownSeat && ownSeat->specialWeapon;
}

// --- The next touch ---

bool HeldWeapons::warnIfAiming() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  const bool hasSuperWeapon = ownSeat && ownSeat->specialWeapon.kind == Weapon::SuperWeapon;
  // A super weapon on the player's own seat counts as aimed even if no aiming mode is active.
  const AimKind kind =
      aimKind() == AimKind::Nothing && hasSuperWeapon ? AimKind::SuperWeapon : aimKind();
  newTip(kAimingTips[size_t(kind)]);
  return kind != AimKind::Nothing;
}

void HeldWeapons::startAiming(AimingMode aimingMode) {
  // Must come first: it runs `onEnd` of the previous mode and clears touchOverride, which would
  // otherwise remove the new one.
  stopAiming();
  aimingMode_ = std::move(aimingMode);
  replySecondsLeft_ = 0;
  room_.part<Trigger>()->touchOverride = [this](Vec2 point) { handleTouch(point); };
  changed();
}

void HeldWeapons::handleTouch(Vec2 point) {
  if (replySecondsLeft_ > 0) return;
  const auto handler = aimingMode_.onTouch;  // a copy, because the call may replace aimingMode_
  // If no request was sent, the next touch is tried at once. After a request, touches are dropped
  // until a refusal, a new aim, the end of the aiming or 10 s without any of these.
  if (handler && handler(point)) replySecondsLeft_ = kReplyTimeout;
}

void HeldWeapons::stopAiming() {
  if (aimKind() == AimKind::Nothing) return;
  // The mode is cleared before `onEnd` runs, so if that calls stopAiming() again, the call returns
  // at the first line instead of repeating the cleanup.
  const AimingMode previousMode = std::exchange(aimingMode_, {});
  replySecondsLeft_ = 0;
  room_.part<Trigger>()->touchOverride = {};
  if (previousMode.onEnd) previousMode.onEnd();
  changed();
}

REGISTER_ROOM_PART(HeldWeapons, RoomLayer::Seats);
