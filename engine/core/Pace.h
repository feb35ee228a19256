// Decides when the next frame begins. If the display makes the program wait for its next refresh,
// that alone sets the pace. Otherwise frames begin at regular times.
#pragma once

class Pace {
 public:
  // Call this after each frame, with the time that each frame should take. Returns how many seconds
  // to sleep. That is slightly less than needed, so that a frame waits for the display and not the
  // display for a frame.
  double sleepSeconds(double now, double targetFrameSeconds) {
    const double minFrameSeconds = targetFrameSeconds * 0.99;
    nextFrameAt_ += minFrameSeconds;
    if (now + minFrameSeconds / 8 < nextFrameAt_) return nextFrameAt_ - now;
    nextFrameAt_ = now;
    return 0;
  }

 private:
  double nextFrameAt_ = 0;
};
