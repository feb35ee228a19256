// The scores of a race: beside each gun, and the own one with its bullets at the upper edge.
#pragma once

#include "module/kelpora/script/room/Room.h"

class SeatScores : public Node {
 public:
  explicit SeatScores(Room& room);

 private:
  void show(const SeatRecord& seat);

  Room& room_;
};
