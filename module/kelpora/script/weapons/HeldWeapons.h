// Special weapons, and the items that the player aims with his next touch. These are two
// independent things:
//
// 1. The weapon of a seat (SeatRecord::specialWeapon) is a drill, a sky gun or a super weapon.
// While a seat has one, its gun doesn't shoot, and lock, fury and auto-fire are off. A weapon that
// is won meanwhile waits until the current one ends. Only a drill, which soon goes off by itself,
// is used before a sky gun. Each weapon ends after its time, even if the server doesn't report its
// end.
//
// 2. The player's next touch on the sea aims a hook, the lightning, a torpedo or a super weapon.
// Until then he can't shoot by hand.
//   if (HeldWeapons& weapons = *room.part<HeldWeapons>(); !weapons.warnIfAiming())
//     weapons.startAiming({.kind = HeldWeapons::AimKind::Hook,
//                          .onTouch = [](Vec2 point) { … return hasSent; }, …});
//
// The figures and effects of the weapons are children of this node. Those of a seat are removed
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
  // Gives a weapon to a seat. `fillNode` can add buttons and timers to a node that exists until the
  // weapon is fired or removed. The node is hidden while the weapon waits for another one.
  void arm(SeatRecord& seat, const Weapon& weapon, std::function<void(Node& node)> fillNode = {});
  void setFired(SeatRecord& seat, const Weapon& weapon);  // the server reports the shot
  void disarm(SeatRecord& seat, const Weapon& weapon);  // back to the gun, or on to the next weapon
  // True while the buttons of lock, fury and auto-fire have no effect.
  bool blocksProps() const;

  // What a weapon shows over the sea: a drill in flight, a beam, or a sky gun that still flies to
  // its seat. A seat has at most one of each kind, so a new one replaces it.
  void setWeaponFigure(int seatNumber, Weapon::Kind kind, Node& figure);
  Node* weaponFigure(int seatNumber, Weapon::Kind kind) const {
    return seatWeapons_.at(size_t(seatNumber)).figures[kind].get();
  }
  void removeWeaponFigure(int seatNumber, Weapon::Kind kind);

  // --- The next touch ---
  enum class AimKind { Nothing, Hook, Lightning, Torpedo, SuperWeapon };
  struct AimingMode {
    AimKind kind = AimKind::Nothing;
    // Called with the point of the touch. Returns whether it has sent a request. If so, further
    // touches are ignored until handleRefusal() is called, for at most 10 s.
    std::function<bool(Vec2 point)> onTouch;
    std::function<void()> onEnd;  // used or cancelled: removes its effects
  };
  bool warnIfAiming() const;  // if true, also shows a tip that says what is aimed
  AimKind aimKind() const { return aimingMode_.kind; }
  void startAiming(AimingMode aimingMode);
  // The server has refused: the next touch is used again.
  void handleRefusal() { replySecondsLeft_ = 0; }
  void stopAiming();  // after the use, or to cancel; does nothing if nothing is aimed

 private:
  struct HeldWeapon {
    Weapon weapon;
    Ref<Node> node;
  };
  struct SeatWeapons {
    Ref<Node> currentNode;
    std::deque<HeldWeapon> waitingWeapons;
    std::array<Weak<Node>, 4> figures;  // by the kind of weapon
  };

  SeatWeapons& weaponsOf(const SeatRecord& seat) {
    return seatWeapons_.at(size_t(seat.seatNumber));
  }
  using Condition = std::function<bool(const HeldWeapon&)>;
  static void removeWaitingWeapons(SeatWeapons& weapons, const Condition& shouldRemove);

  void beginWeapon(SeatRecord& seat, const HeldWeapon& heldWeapon);
  void switchToNextWeapon(SeatRecord& seat);  // ends the weapon and begins the next one
  void clearSeat(int seatNumber);
  void emitChanges(SeatRecord& seat);
  void handleTouch(Vec2 point);
  void advance(double seconds);
  void resetAfterBackground();

  Room& room_;
  std::array<SeatWeapons, 4> seatWeapons_;
  AimingMode aimingMode_;
  double replySecondsLeft_ = 0;  // counts down while the reply is missing
};
