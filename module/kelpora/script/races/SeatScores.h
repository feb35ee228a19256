// The score of a race beside each gun, the own one left out.
#pragma once

#include "module/kelpora/script/room/Room.h"

class SeatScores : public Node {
 public:
  explicit SeatScores(Room& room);

 private:
  void show(const SeatRecord& seat);

  Room& room_;
};
