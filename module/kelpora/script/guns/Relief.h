// A player who can't pay his next shot is offered relief over his gun, as long as some is left for
// the day, or else the shop.
#pragma once

#include "module/kelpora/script/room/Room.h"

class Relief : public Node {
 public:
  explicit Relief(Room& room) : room_(room) {}

  void offer(const SeatRecord& own);  // if he is poor
  void help(const SeatRecord& own);   // the server says that he is

 private:
  Room& room_;
  double offered_ = -1e9;  // when, by the steady clock
};
