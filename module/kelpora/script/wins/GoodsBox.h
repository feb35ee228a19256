// The animation of a box with won items. The box appears at a board, flies in front of the winner's
// gun, shakes and opens. The items jump out and fly to the winner. All players see it, but only the
// winner sees the amounts.
#pragma once

#include "module/kelpora/script/wins/Winnings.h"

class GoodsBox : public Node {
 public:
  GoodsBox(Room& room, Winnings winnings, Vec2 from);  // `from` is a point of the field

 private:
  void open();
  void throwIcons(const Value& item, float offsetX);

  Room& room_;
  Winnings winnings_;
  const Vec2 openPosition_;
  const bool isOwn_;
};
