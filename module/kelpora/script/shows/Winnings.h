// Goods that a show reveals. They are the winner's from the server's message on, and he sees them
// counted when the show lets go of them, at the latest when it is gone.
#pragma once

#include <functional>
#include <vector>

#include "module/kelpora/script/room/Room.h"

class Winnings {
 public:
  // The message brings no totals, so the coins are added here, too.
  Winnings(Room& room, SeatRecord& seat, const Value& items);

  // They fall from a row there and fly home, once.
  void fall(Vec2 middle = {640, 190});
  void reveal() { held_.clear(); }  // without any show

  const int seat;
  const Value items;

 private:
  Room& room_;
  std::vector<Hold> held_;
  int64_t coins_ = 0;
};

// The own player's: a list tells of them, and they fall when that closes.
void award(Room& room, const Value& items, std::function<void()> then = {});
