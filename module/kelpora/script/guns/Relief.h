// A player who can't pay his next shot is offered relief over his gun, as long as some is left for
// the day, or else the shop. Once he can pay again, whatever has brought the coins, the offer goes
// and a gun that fired by itself goes on.
#pragma once

#include "module/kelpora/script/room/Room.h"

class Relief : public Node {
 public:
  explicit Relief(Room& room);

  void offer(const SeatRecord& own);  // if he is poor
  void help(const SeatRecord& own);   // the server says that he is
  void recount();                     // the server takes no shots, and is asked what he has

 private:
  void withdraw();

  Room& room_;
  int64_t poorWith_ = 0, poorFor_ = 0;  // coins, and what a shot cost; 0: he can pay
  bool firedByItself_ = false;
  double next_ = 0, nextCount_ = 0;  // not before that, by the steady clock
};
