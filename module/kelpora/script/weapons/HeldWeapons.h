// Special weapons, and the items that the player aims with his next touch. These are two
// independent things:
//
// 1. The weapon of a seat (SeatRecord::weapon) is a drill, a sky gun or a super weapon. While a
// seat has one, its gun doesn't shoot, and lock, fury and auto-fire are off. A weapon that is won
// meanwhile waits until the current one ends. Only a drill, which soon goes off by itself, is used
// before a sky gun. Each weapon ends after its time, even if the server doesn't report its end.
//
// 2. The player's next touch on the sea aims a hook, the lightning, a torpedo or a super weapon.
// Until then he can't shoot by hand.
//   if (HeldWeapons& hand = *room.part<HeldWeapons>(); !hand.warnIfAiming())
//     hand.startAiming({.kind = HeldWeapons::AimKind::Hook,
//                       .touched = [](Vec2 point) { … return hasSent; }, …});
//
// The projectiles and effects of the weapons are children of this node. Those of a seat are removed
// when its player leaves.
#pragma once

#include <array>
#include <deque>
#include <functional>

#include "module/kelpora/script/room/Room.h"

class HeldWeapons : public Node {
 public:
  using Weapon = SeatRecord::Weapon;

  explicit HeldWeapons(Room& room);

  Signal<> changed;  // the weapon of the player's own seat, or what he aims

  // --- Weapons ---
  // Gives a weapon to a seat. `fill` can add buttons and timers to a node that exists until the
  // weapon is fired or removed. The node is hidden while the weapon waits for another one.
  void arm(SeatRecord& seat, const Weapon& weapon, std::function<void(Node& node)> fill = {});
  void fire(SeatRecord& seat, const Weapon& weapon);    // the server reports the shot
  void disarm(SeatRecord& seat, const Weapon& weapon);  // back to the gun, or on to the next weapon
  // True while the buttons of lock, fury and auto-fire have no effect.
  bool blocksProps() const;

  // Projectiles in flight. A seat has at most one of each kind.
  void setFlight(int seat, Weapon::Kind kind, Node& flight);  // replaces an earlier one
  Node* flight(int seat, Weapon::Kind kind) const {
    return seatWeapons_.at(size_t(seat)).flights[kind].get();
  }
  void endFlight(int seat, Weapon::Kind kind);

  // --- The next touch ---
  enum class AimKind { Nothing, Hook, Lightning, Torpedo, SuperWeapon };
  struct Aimed {
    AimKind kind = AimKind::Nothing;
    // Called with the point of the touch. Returns whether it has sent a request. If so, further
    // touches are ignored until handleRefusal() is called, for at most 10 s.
    std::function<bool(Vec2 point)> touched;
    std::function<void()> ended;  // used or cancelled: removes its effects
  };
  bool warnIfAiming() const;  // if true, also shows a tip that says what is aimed
  AimKind aimed() const { return aimed_.kind; }
  void startAiming(Aimed aimed);
  void handleRefusal() {
    replyTimeout_ = 0;
  }  // the server has refused: the next touch is used again
  void stopAiming();  // after the use, or to cancel; does nothing if nothing is aimed

 private:
  struct WonWeapon {
    Weapon weapon;
    Ref<Node> node;
  };
  struct SeatWeapons {
    Ref<Node> node;
    std::deque<WonWeapon> waiting;
    std::array<Weak<Node>, 4> flights;  // by the kind of weapon
  };

  SeatWeapons& weaponsOf(const SeatRecord& seat) { return seatWeapons_.at(size_t(seat.seat)); }
  using Condition = std::function<bool(const WonWeapon&)>;
  static void removeWaiting(SeatWeapons& weapons, const Condition& condition);

  void beginWeapon(SeatRecord& seat, const WonWeapon& won);
  void endWeapon(SeatRecord& seat);  // ends the weapon and begins the next one
  void clear(int seat);
  void notify(SeatRecord& seat);
  void handleTouch(Vec2 point);
  void advance(double seconds);
  void resetAfterBackground();

  Room& room_;
  std::array<SeatWeapons, 4> seatWeapons_;
  Aimed aimed_;
  double replyTimeout_ = 0;  // counts down while the reply is missing
};
