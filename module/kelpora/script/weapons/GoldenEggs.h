// Golden eggs that players have won but not opened yet. Each is a button next to its owner's gun.
// The button requests `fish_open_egg`, and the reply contains the prize.
#pragma once

#include "module/kelpora/script/room/Room.h"

class GoldenEggs : public Node {
 public:
  explicit GoldenEggs(Room& room);

  // The egg opens by itself after `secondsLeft`.
  void add(const SeatRecord& seat, int64_t eggId, double secondsLeft);
  void remove(int64_t eggId);
  Vec2 freePosition(int seatNumber) const;  // for the next egg

 private:
  Room& room_;
};
