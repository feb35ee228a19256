// When the next frame begins. A display that makes us wait for its next picture sets the pace, and
// nothing is added to that; without one, frames begin at even times.
#pragma once

class Pace {
 public:
  // After a frame, with the display's own time for one: the seconds left to sleep. A little less
  // than its time, so that pictures wait for the display and never the display for them.
  double rest(double now, double refresh) {
    const double frame = refresh * 0.99;
    due_ += frame;
    if (now + frame / 8 < due_) return due_ - now;
    due_ = now;
    return 0;
  }

 private:
  double due_ = 0;
};
