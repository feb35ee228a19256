// The small panel in a seat's corner: head, coins and diamonds. Its numbers are those of the seat's
// record; a win that is held back does not show yet.
#pragma once

#include <array>

#include "engine/draw/Label.h"

struct SeatRecord;

class Wallet : public Node {
 public:
  // Where coins are not spent, they are locked away and not counted.
  Wallet(const SeatRecord& player, Vec2 toMiddle, bool countsCoins);

  void won(int64_t coins);  // "+500" for a moment

 private:
  void show();
  void showFace();
  void setGold(int64_t gold);
  void setDiamonds(int64_t count);
  void flash(Ref<Label> words);

  const SeatRecord& player_;
  const bool countsCoins_;
  const Vec2 toMiddle_;  // of the screen: 1 or -1 each
  Ref<Node> panel_;
  Weak<Label> flashed_;
  std::array<int, 4> face_{-1};  // head, VIP level, frame, title
  int64_t gold_ = -1, diamonds_ = 0;
};
