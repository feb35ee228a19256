// A box with goods: it comes out of a board, flies before the winner's gun, shakes and opens, and
// the goods jump out and home. All see it; the winner also sees how much it was.
#pragma once

#include "module/kelpora/script/animations/Winnings.h"

class GoodsBox : public Node {
 public:
  GoodsBox(Room& room, Winnings won, Vec2 from);  // places of the field

 private:
  void open();
  void jump(const Value& item, float side);

  Room& room_;
  Winnings won_;
  const Vec2 to_;
  const bool own_;
};
