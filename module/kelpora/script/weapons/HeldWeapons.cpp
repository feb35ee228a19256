#include "module/kelpora/script/weapons/HeldWeapons.h"

#include <algorithm>

#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

constexpr double kAnswer = 10;  // s to wait for a reply
constexpr const char* kTaken[] = {"", "正在使用海神之钩", "正在使用雷神之怒", "正在使用弹头技能",
                                  "正在使用超能武器技能"};

bool isChosen(const SeatRecord::Weapon& weapon) {  // a super weapon that waits for its touch
  return weapon.kind == SeatRecord::Weapon::SuperWeapon && !weapon.fired;
}

}  // namespace

// A reconnect creates a new room. The server then sends the weapons that players still hold.
HeldWeapons::HeldWeapons(Room& room) : room_(room) {
  for (SeatRecord& seat : room.roomData.seats) seat.weapon = {};
  room.cleared.connect(this, [this] {
    if (room_.awaitsState()) comeBack();
  });
  room.playerLeft.connect(this, [this](int seat) {
    clear(seat);
    if (!room_.ownSeat()) stopAiming();
  });
  scheduleUpdate([this](double seconds) { pass(seconds); });
}

void HeldWeapons::clear(int seat) {
  Hand& hand = hands_.at(size_t(seat));
  for (const auto& flight : hand.flights)
    if (flight) flight->removeFromParent();
  forget(hand, [](const Won&) { return true; });
  if (hand.held) hand.held->removeFromParent();
  hand = {};
}

void HeldWeapons::pass(double seconds) {
  awaits_ = std::max(0., awaits_ - seconds);
  for (SeatRecord& seat : room_.roomData.seats) {
    Hand& hand = hands_.at(size_t(&seat - room_.roomData.seats.data()));
    for (Won& won : hand.waiting) won.weapon.seconds -= seconds;
    forget(hand, [](const Won& won) { return won.weapon.seconds <= 0; });
    if (seat.weapon && (seat.weapon.seconds -= seconds) <= 0) disarm(seat, seat.weapon);
  }
}

// The program was in the background. This cancels the aiming. The server sends the player's sky gun
// again.
void HeldWeapons::comeBack() {
  stopAiming();
  SeatRecord* own = room_.ownSeat();
  if (own && own->weapon.kind == Weapon::SkyGun) disarm(*own, own->weapon);
}

// --- Weapons ---

void HeldWeapons::arm(SeatRecord& seat, const Weapon& weapon, std::function<void(Node&)> fill) {
  Hand& hand = handOf(seat);
  const auto isSame = [&](const Won& won) { return won.weapon.is(weapon); };
  if (seat.weapon.is(weapon) || std::ranges::any_of(hand.waiting, isSame)) return;  // a duplicate
  if (isChosen(seat.weapon)) seat.isSelf ? stopAiming() : disarm(seat, seat.weapon);
  const Won won{weapon, make<Node>()};
  addChild(won.held);
  won.held->setVisible(false);
  if (fill) fill(*won.held);
  const bool hasTime = seat.weapon.kind == Weapon::SkyGun && !seat.weapon.fired;
  if (weapon.kind == Weapon::Drill && hasTime) {
    hand.held->setVisible(false);
    hand.waiting.push_front({std::exchange(seat.weapon, {}), std::exchange(hand.held, nullptr)});
    hand.waiting.push_front(won);
  } else {
    hand.waiting.push_back(won);
  }
  if (!seat.weapon) endWeapon(seat);
}

void HeldWeapons::begin(SeatRecord& seat, const Won& won) {
  seat.weapon = won.weapon;
  if (seat.weapon.kind != Weapon::SuperWeapon) {
    seat.runningProp = 0;
    seat.skillTime = 0;
    if (seat.isSelf) room_.part<Guns>()->autoFire = false;
  }
  handOf(seat).held = won.held;
  won.held->setVisible(true);
}

void HeldWeapons::forget(Hand& hand, const Which& which) {
  std::erase_if(hand.waiting, [&](const Won& won) {
    const bool goes = which(won);
    if (goes) won.held->removeFromParent();
    return goes;
  });
}

void HeldWeapons::fire(SeatRecord& seat, const Weapon& weapon) {
  seat.lastFireTime = VQTimeUtil::getCurrentServerTime();
  forget(handOf(seat), [&](const Won& won) { return won.weapon.is(weapon); });
  if (seat.weapon.kind != weapon.kind || (seat.weapon.id && seat.weapon.id != weapon.id)) return;
  if (const auto held = std::exchange(handOf(seat).held, nullptr)) held->removeFromParent();
  seat.weapon = weapon;
  seat.weapon.fired = true;
  notify(seat);
}

void HeldWeapons::disarm(SeatRecord& seat, const Weapon& weapon) {
  forget(handOf(seat), [&](const Won& won) { return won.weapon.is(weapon); });
  if (seat.weapon.is(weapon)) endWeapon(seat);
}

void HeldWeapons::endWeapon(SeatRecord& seat) {
  Hand& hand = handOf(seat);
  if (const auto held = std::exchange(hand.held, nullptr)) held->removeFromParent();
  seat.weapon = {};
  if (!hand.waiting.empty()) {
    const Won next = std::move(hand.waiting.front());
    hand.waiting.pop_front();
    begin(seat, next);
  }
  notify(seat);
}

void HeldWeapons::notify(SeatRecord& seat) {
  room_.seatChanged(seat);
  if (seat.isSelf) changed();
}

void HeldWeapons::setFlight(int seat, Weapon::Kind kind, Node& flight) {
  endFlight(seat, kind);
  hands_.at(size_t(seat)).flights[kind] = Weak(&flight);
}

void HeldWeapons::endFlight(int seat, Weapon::Kind kind) {
  if (Node* before = flight(seat, kind)) before->removeFromParent();
}

bool HeldWeapons::blocksProps() const {
  const SeatRecord* own = room_.ownSeat();
  return own && own->weapon;
}

// --- The next touch ---

bool HeldWeapons::warnIfAiming() const {
  const SeatRecord* own = room_.ownSeat();
  const bool hasSuper = own && own->weapon.kind == Weapon::SuperWeapon;
  const AimKind what = aimed() == AimKind::Nothing && hasSuper ? AimKind::SuperWeapon : aimed();
  newTip(kTaken[size_t(what)]);
  return what != AimKind::Nothing;
}

void HeldWeapons::startAiming(Aimed aimed) {
  stopAiming();
  aimed_ = std::move(aimed);
  awaits_ = 0;
  room_.part<Trigger>()->touchHandler = [this](Vec2 point) { touch(point); };
  changed();
}

void HeldWeapons::touch(Vec2 point) {
  if (awaits_ > 0) return;
  const auto act = aimed_.touched;  // a copy, because the call may replace aimed_
  if (act && act(point)) awaits_ = kAnswer;
}

void HeldWeapons::stopAiming() {
  if (aimed() == AimKind::Nothing) return;
  const Aimed before = std::exchange(aimed_, {});
  awaits_ = 0;
  room_.part<Trigger>()->touchHandler = {};
  if (before.ended) before.ended();
  changed();
}

REGISTER_ROOM_PART(HeldWeapons, RoomLayer::Seats);
