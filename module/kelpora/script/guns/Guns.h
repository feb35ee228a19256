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
  void showShot(int seat, float degrees, size_t barrel = 0);
  Vec2 pursePosition(int seat) const;     // where won items fly to
  Vec2 coinIconPosition(int seat) const;  // where coins fly to: their picture next to the number
  void showWin(int seat, int64_t coins);  // shows "+500" for one catch

  bool autoFire = false;
  void toggleAutoFire();  // switches it on or off; offers a card if the player needs one for it

  Signal<> ownGunTapped;
  Signal<SeatRecord&> avatarTapped;  // of any player

 private:
  struct SeatNodes {
    Ref<Gun> gun;
    Ref<Wallet> wallet;
    Ref<Node> emptySeat;  // visible while the seat is empty
  };
  void show(const SeatRecord& player);
  void connectOwnSeat(Gun& gun, Wallet& wallet);
  void updateProps(double seconds);
  void clear(int seat);

  Room& room_;
  std::array<SeatNodes, 4> seats_;
};
