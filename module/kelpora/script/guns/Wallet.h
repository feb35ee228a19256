// The small panel in the corner of a seat: avatar, coins and diamonds. It shows the seat's record,
// without wins that are held back.
#pragma once

#include <array>

#include "engine/node/Label.h"

struct SeatRecord;

class Wallet : public Node {
 public:
  // If `shotsCostCoins` is false, shots cost no coins in this zone, and the coins are shown as
  // locked.
  Wallet(const SeatRecord& player, Vec2 inwardDirection, bool shotsCostCoins);

  void showWonCoins(int64_t coins);  // shows "+500" for a moment

 private:
  void refresh();
  void showProfile();
  void setGold(int64_t gold);
  void setDiamonds(int64_t count);
  void showBriefly(Ref<Label> label);

  const SeatRecord& player_;
  const bool shotsCostCoins_;
  const Vec2 inwardDirection_;  // the direction to the middle of the screen: 1 or -1 each
  Ref<Node> panel_;
  Weak<Label> briefLabel_;
  std::array<int, 4> profile_{-1};  // avatar, VIP level, frame, title
  int64_t gold_ = -1, diamonds_ = 0;
};
