// The animation of a box with won items. The box appears at a board, flies in front of the winner's
// gun, shakes and opens. The items jump out and fly to the winner. All players see it, but only the
// winner sees the amounts.
#pragma once

#include "module/kelpora/script/animations/Winnings.h"

class GoodsBox : public Node {
 public:
  GoodsBox(Room& room, Winnings won, Vec2 from);  // `from` is a point of the field

 private:
  void open();
  void jump(const Value& item, float side);

  Room& room_;
  Winnings won_;
  const Vec2 to_;
  const bool own_;
};
