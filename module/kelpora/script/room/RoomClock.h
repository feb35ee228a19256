// The room's time in seconds, as the server counts it. The server's word arrives late by varying
// amounts: what is less than half a second off is made up at a tenth of the speed, so that nothing
// jumps.
#pragma once

class RoomClock {
 public:
  double now() const { return now_; }

  void set(double seconds);   // from here on: a room begins, or a fish season
  void hear(double seconds);  // the server's word in passing
  void pass(double seconds);  // a frame; nothing moves before the first set()

 private:
  double now_ = 0, behind_ = 0;
  bool started_ = false;
};
