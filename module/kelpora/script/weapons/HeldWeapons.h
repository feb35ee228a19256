// What the players have in hand in place of a plain gun. Two things, apart from each other:
//
// A seat's weapon (SeatRecord::weapon): a drill, a sky gun or a super weapon. While it has one the
// gun is silent, lock, fury and auto-fire rest, and so do their buttons. One that is won while
// another is in hand waits until that is done; only a drill, which soon goes off by itself, goes
// before a sky gun. Each ends by itself, whatever the server leaves out.
//
// The own next touch on the sea: a hook, the lightning, a torpedo or a super weapon is meant for
// it. While one is, manual shots rest.
//   if (HeldWeapons& hand = *room.part<HeldWeapons>(); !hand.isAiming())
//     hand.startAiming({.what = HeldWeapons::AimKind::Hook, .touched = [](Vec2 point) { … return
//     hasSent; }, …});
//
// What the weapons let off and show are its children. What a seat has under way ends with its
// player.
#pragma once

#include <array>
#include <deque>
#include <functional>

#include "module/kelpora/script/room/Room.h"

class HeldWeapons : public Node {
 public:
  using Weapon = SeatRecord::Weapon;

  explicit HeldWeapons(Room& room);

  Signal<> changed;  // of the own seat, either thing

  // --- Weapons ---
  // The call fills a node that is there from now on until the weapon is fired or gone, for buttons
  // and timers. While the weapon waits the node is not to be seen.
  void arm(SeatRecord& seat, const Weapon& weapon, std::function<void(Node& held)> fill = {});
  void fire(SeatRecord& seat, const Weapon& weapon);    // of what was armed: it is out
  void disarm(SeatRecord& seat, const Weapon& weapon);  // a plain gun again, or the next that waits
  bool restsProps() const;  // the buttons of lock, fury and auto-fire are of no use now

  // What is under way: of each kind a seat has one.
  void follow(int seat, Weapon::Kind kind, Node& flight);  // in place of an earlier one
  Node* flight(int seat, Weapon::Kind kind) const {
    return hands_.at(size_t(seat)).flights[kind].get();
  }
  void endFlight(int seat, Weapon::Kind kind);

  // --- The next touch ---
  enum class AimKind { Nothing, Hook, Lightning, Torpedo, SuperWeapon };
  struct Aimed {
    AimKind what = AimKind::Nothing;
    // Where the finger came down. True when a request went out: no second touch counts until
    // answered(), ten seconds at most.
    std::function<bool(Vec2 point)> touched;
    std::function<void()> ended;  // used or given up: its looks go
  };
  bool isAiming() const;  // something else is in hand, and a tip says what
  AimKind aimed() const { return aimed_.what; }
  void startAiming(Aimed aimed);
  void answered() { awaits_ = 0; }  // refused: another touch may follow
  void stopAiming();                // used or given up; nothing when there is nothing

 private:
  struct Won {
    Weapon weapon;
    Ref<Node> held;
  };
  struct Hand {
    Ref<Node> held;
    std::deque<Won> waiting;
    std::array<Weak<Node>, 4> flights;  // by the kind of weapon
  };

  Hand& handOf(const SeatRecord& seat) { return hands_.at(size_t(seat.seat)); }
  using Which = std::function<bool(const Won&)>;
  static void forget(Hand& hand, const Which& which);  // of those that wait

  void begin(SeatRecord& seat, const Won& won);
  void lay(SeatRecord& seat);  // down
  void clear(int seat);
  void told(SeatRecord& seat);
  void touch(Vec2 point);
  void pass(double seconds);
  void comeBack();

  Room& room_;
  std::array<Hand, 4> hands_;
  Aimed aimed_;
  double awaits_ = 0;  // s that an answer may still take
};
