// The four seats on the screen: gun, wings, wallet and name.
#pragma once

#include <array>

#include "module/kelpora/script/room/Room.h"

class Gun;
class Wallet;

class Guns : public Node {
 public:
  explicit Guns(Room& room);

  Gun* gun(int seatNumber) const;  // null if the seat is empty
  // Turns the gun and shows the recoil of a shot. `degrees` is the angle on the screen.
  void showShot(int seatNumber, float degrees, size_t barrelIndex = 0);
  Vec2 walletPosition(int seatNumber) const;  // where won items fly to
  // Where coins fly to: their picture next to the number.
  Vec2 coinIconPosition(int seatNumber) const;
  void showWonCoins(int seatNumber, int64_t coins);  // shows "+500" for one catch

  bool isAutoFireOn = false;
  void toggleAutoFire();  // switches it on or off; offers a card if the player needs one for it

  Signal<> ownGunTapped;
  Signal<SeatRecord&> avatarTapped;  // of any player

 private:
  struct SeatNodes {
    Ref<Gun> gun;
    Ref<Wallet> wallet;
    Ref<Node> emptySeat;  // visible while the seat is empty
  };
  void showSeat(const SeatRecord& player);
  void connectOwnSeat(Gun& gun, Wallet& wallet);
  void countDownProps(double seconds);
  void clearSeat(int seatNumber);

  Room& room_;
  std::array<SeatNodes, 4> seats_;
};
