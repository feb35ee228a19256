// The scores of a race: next to each gun, and the player's own score with his bullets at the upper
// edge.
#pragma once

#include "module/kelpora/script/room/Room.h"

class SeatScores : public Node {
 public:
  explicit SeatScores(Room& room);

 private:
  void showScore(const SeatRecord& seat);

  Room& room_;
};
