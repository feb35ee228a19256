// The four seats on the screen: gun, wings, wallet and name.
#pragma once

#include <array>

#include "module/kelpora/script/room/Room.h"

class Gun;
class Wallet;

class Guns : public Node {
 public:
  explicit Guns(Room& room);

  Gun* gun(int seat) const;  // null if the seat is empty
  // Turns the gun and shows the recoil of a shot. `degrees` is the angle on the screen.
  void fired(int seat, float degrees, size_t barrel = 0);
  Vec2 pursePosition(int seat) const;     // where won items fly to
  Vec2 coinsOf(int seat) const;           // where coins fly to: their picture next to the number
  void showWin(int seat, int64_t coins);  // shows "+500" for one catch

  bool autoFire = false;
  void toggleAutoFire();  // switches it on or off; offers a card if the player needs one for it

  Signal<> ownTapped;              // the player's own gun
  Signal<SeatRecord&> headTapped;  // the avatar of any player

 private:
  struct Place {
    Ref<Gun> gun;
    Ref<Wallet> wallet;
    Ref<Node> waiting;  // visible while the seat is empty
  };
  void show(const SeatRecord& player);
  void bindOwn(Gun& gun, Wallet& wallet);
  void runProps(double seconds);
  void clear(int seat);

  Room& room_;
  std::array<Place, 4> places_;
};
