// Golden eggs that players have won and not opened yet: a button for each beside its owner's gun.
// It asks for the egg to be opened; what is in it the answer `fish_open_egg` tells.
#pragma once

#include "module/kelpora/script/room/Room.h"

class GoldenEggs : public Node {
 public:
  explicit GoldenEggs(Room& room);

  void add(const SeatRecord& seat, int64_t egg, double seconds);  // until it opens by itself
  void remove(int64_t egg);
  Vec2 place(int seat) const;  // where the next one will stand

 private:
  Room& room_;
};
