// The server's time in the room, in seconds. Server times arrive with varying delays. So a
// difference of less than half a second is corrected slowly, by running up to 10 % faster or
// slower. This avoids visible jumps.
#pragma once

#include "engine/core/Value.h"

class RoomClock {
 public:
  double now() const { return now_; }
  // Converts a time in a message, in milliseconds, to the room's time. Returns now() if the message
  // has none.
  double toRoomTime(const Value& serverMillis) const;

  void set(double seconds);  // the time in the state of the room
  void restart();            // at the start of a fish season, whose time begins at 0
  // Corrects the clock by a time in another message, which was sent at most `maxAgeSeconds` seconds
  // ago.
  void sync(const Value& serverMillis, double maxAgeSeconds = 0);
  void advanceBy(double seconds);  // called each frame; does nothing before the first set()

 private:
  double now_ = 0, secondsBehind_ = 0;
  bool isStarted_ = false;
  // Some servers don't restart their time with a season. The first time that they send in the
  // season shows whether they do.
  double seasonOffset_ = 0, previousSeasonEnd_ = 0;
};
