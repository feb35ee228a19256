// The room's time in seconds, as the server counts it. The server's word arrives late by varying
// amounts: what is less than half a second off is made up at a tenth of the speed, so that nothing
// jumps.
#pragma once

#include "engine/core/Value.h"

class RoomClock {
 public:
  double now() const { return now_; }
  // A moment that a message tells, in milliseconds; what it leaves out is now.
  double at(const Value& told) const;

  void set(double seconds);  // from here on: the state of the room
  void restart();            // a fish season begins at 0
  // The server's word in passing. It may be old: it was under way for so many seconds at most.
  void sync(const Value& told, double underWay = 0);
  void pass(double seconds);  // a frame; nothing moves before the first set()

 private:
  double now_ = 0, behind_ = 0;
  bool started_ = false;
  // Some servers count on through a season. Their first word in it tells which ones.
  double ahead_ = 0, beforeSeason_ = 0;
};
