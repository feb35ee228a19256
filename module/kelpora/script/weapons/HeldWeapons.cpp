#include "module/kelpora/script/weapons/HeldWeapons.h"

#include <algorithm>

#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr double kReplyTimeout = 10;
constexpr const char* kAimingTips[] = {"", "正在使用海神之钩", "正在使用雷神之怒",
                                       "正在使用弹头技能", "正在使用超能武器技能"};

bool awaitsTouch(const SeatRecord::Weapon& weapon) {  // a super weapon that waits for its touch
  return weapon.kind == SeatRecord::Weapon::SuperWeapon && !weapon.fired;
}

}  // namespace

// A reconnect creates a new room. The server then sends the weapons that players still hold.
HeldWeapons::HeldWeapons(Room& room) : room_(room) {
  for (SeatRecord& seat : room.roomData.seats) seat.weapon = {};
  room.cleared.connect(this, [this] {
    if (room_.awaitsState()) resetAfterBackground();
  });
  room.playerLeft.connect(this, [this](int seat) {
    clear(seat);
    if (!room_.ownSeat()) stopAiming();
  });
  scheduleUpdate([this](double seconds) { advance(seconds); });
}

void HeldWeapons::clear(int seat) {
  SeatWeapons& weapons = seatWeapons_.at(size_t(seat));
  for (const auto& flight : weapons.flights)
    if (flight) flight->removeFromParent();
  removeWaiting(weapons, [](const WonWeapon&) { return true; });
  if (weapons.node) weapons.node->removeFromParent();
  weapons = {};
}

void HeldWeapons::advance(double seconds) {
  replyTimeout_ = std::max(0., replyTimeout_ - seconds);
  for (SeatRecord& seat : room_.roomData.seats) {
    SeatWeapons& weapons = seatWeapons_.at(size_t(&seat - room_.roomData.seats.data()));
    for (WonWeapon& won : weapons.waiting) won.weapon.secondsLeft -= seconds;
    removeWaiting(weapons, [](const WonWeapon& won) { return won.weapon.secondsLeft <= 0; });
    if (seat.weapon && (seat.weapon.secondsLeft -= seconds) <= 0) disarm(seat, seat.weapon);
  }
}

// The program was in the background. This cancels the aiming. The server sends the player's sky gun
// again.
void HeldWeapons::resetAfterBackground() {
  stopAiming();
  SeatRecord* ownSeat = room_.ownSeat();
  if (ownSeat && ownSeat->weapon.kind == Weapon::SkyGun) disarm(*ownSeat, ownSeat->weapon);
}

// --- Weapons ---

void HeldWeapons::arm(SeatRecord& seat, const Weapon& weapon, std::function<void(Node&)> fill) {
  SeatWeapons& weapons = weaponsOf(seat);
  const auto isSame = [&](const WonWeapon& won) { return won.weapon.is(weapon); };
  if (seat.weapon.is(weapon) || std::ranges::any_of(weapons.waiting, isSame))
    return;  // a duplicate
  if (awaitsTouch(seat.weapon)) seat.isSelf ? stopAiming() : disarm(seat, seat.weapon);
  const WonWeapon won{weapon, make<Node>()};
  addChild(won.node);
  won.node->setVisible(false);
  if (fill) fill(*won.node);
  const bool hasTime = seat.weapon.kind == Weapon::SkyGun && !seat.weapon.fired;
  if (weapon.kind == Weapon::Drill && hasTime) {
    weapons.node->setVisible(false);
    weapons.waiting.push_front(
        {std::exchange(seat.weapon, {}), std::exchange(weapons.node, nullptr)});
    weapons.waiting.push_front(won);
  } else {
    weapons.waiting.push_back(won);
  }
  if (!seat.weapon) endWeapon(seat);
}

void HeldWeapons::beginWeapon(SeatRecord& seat, const WonWeapon& won) {
  seat.weapon = won.weapon;
  if (seat.weapon.kind != Weapon::SuperWeapon) {
    seat.runningProp = 0;
    seat.propSecondsLeft = 0;
    if (seat.isSelf) room_.part<Guns>()->autoFire = false;
  }
  weaponsOf(seat).node = won.node;
  won.node->setVisible(true);
}

void HeldWeapons::removeWaiting(SeatWeapons& weapons, const Condition& condition) {
  std::erase_if(weapons.waiting, [&](const WonWeapon& won) {
    const bool isRemoved = condition(won);
    if (isRemoved) won.node->removeFromParent();
    return isRemoved;
  });
}

void HeldWeapons::fire(SeatRecord& seat, const Weapon& weapon) {
  seat.lastFireTime = VQTimeUtil::getCurrentServerTime();
  removeWaiting(weaponsOf(seat), [&](const WonWeapon& won) { return won.weapon.is(weapon); });
  if (seat.weapon.kind != weapon.kind || (seat.weapon.id && seat.weapon.id != weapon.id)) return;
  if (const auto node = std::exchange(weaponsOf(seat).node, nullptr)) node->removeFromParent();
  seat.weapon = weapon;
  seat.weapon.fired = true;
  notify(seat);
}

void HeldWeapons::disarm(SeatRecord& seat, const Weapon& weapon) {
  removeWaiting(weaponsOf(seat), [&](const WonWeapon& won) { return won.weapon.is(weapon); });
  if (seat.weapon.is(weapon)) endWeapon(seat);
}

void HeldWeapons::endWeapon(SeatRecord& seat) {
  SeatWeapons& weapons = weaponsOf(seat);
  if (const auto node = std::exchange(weapons.node, nullptr)) node->removeFromParent();
  seat.weapon = {};
  if (!weapons.waiting.empty()) {
    const WonWeapon next = std::move(weapons.waiting.front());
    weapons.waiting.pop_front();
    beginWeapon(seat, next);
  }
  notify(seat);
}

void HeldWeapons::notify(SeatRecord& seat) {
  room_.seatChanged(seat);
  if (seat.isSelf) changed();
}

void HeldWeapons::setFlight(int seat, Weapon::Kind kind, Node& flight) {
  endFlight(seat, kind);
  seatWeapons_.at(size_t(seat)).flights[kind] = Weak(&flight);
}

void HeldWeapons::endFlight(int seat, Weapon::Kind kind) {
  if (Node* previous = flight(seat, kind)) previous->removeFromParent();
}

bool HeldWeapons::blocksProps() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  return ownSeat && ownSeat->weapon;
}

// --- The next touch ---

bool HeldWeapons::warnIfAiming() const {
  const SeatRecord* ownSeat = room_.ownSeat();
  const bool hasSuper = ownSeat && ownSeat->weapon.kind == Weapon::SuperWeapon;
  const AimKind kind = aimed() == AimKind::Nothing && hasSuper ? AimKind::SuperWeapon : aimed();
  newTip(kAimingTips[size_t(kind)]);
  return kind != AimKind::Nothing;
}

void HeldWeapons::startAiming(Aimed aimed) {
  stopAiming();
  aimed_ = std::move(aimed);
  replyTimeout_ = 0;
  room_.part<Trigger>()->touchHandler = [this](Vec2 point) { handleTouch(point); };
  changed();
}

void HeldWeapons::handleTouch(Vec2 point) {
  if (replyTimeout_ > 0) return;
  const auto act = aimed_.touched;  // a copy, because the call may replace aimed_
  if (act && act(point)) replyTimeout_ = kReplyTimeout;
}

void HeldWeapons::stopAiming() {
  if (aimed() == AimKind::Nothing) return;
  const Aimed previous = std::exchange(aimed_, {});
  replyTimeout_ = 0;
  room_.part<Trigger>()->touchHandler = {};
  if (previous.ended) previous.ended();
  changed();
}

REGISTER_ROOM_PART(HeldWeapons, RoomLayer::Seats);
