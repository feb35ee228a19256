// The four seats of the room as they are seen: gun, wings, purse and name.
#pragma once

#include <array>

#include "module/kelpora/script/room/Room.h"

class Gun;
class Wallet;

class Guns : public Node {
 public:
  explicit Guns(Room& room);

  Gun* gun(int seat) const;  // null for an empty one
  // Turns it, and lets it kick, as a shot leaves. Degrees as on screen, counter-clockwise.
  void fired(int seat, float degrees, size_t barrel = 0);
  Vec2 pursePosition(int seat) const;     // where won things fly to
  Vec2 coinsOf(int seat) const;           // and coins: on their picture, beside the number
  void showWin(int seat, int64_t coins);  // "+500" over the purse: what one catch has brought

  bool autoFire = false;
  void askAutoFire();  // on for who has a card that allows it; others are offered one. Or off

  Signal<> ownTapped;              // the player's own gun
  Signal<SeatRecord&> headTapped;  // of whoever sits there

 private:
  struct Place {
    Ref<Gun> gun;
    Ref<Wallet> wallet;
    Ref<Node> waiting;  // for a player
  };
  void show(const SeatRecord& player);
  void bindOwn(Gun& gun, Wallet& wallet);
  void runProps(double seconds);
  void clear(int seat);

  Room& room_;
  std::array<Place, 4> places_;
};
