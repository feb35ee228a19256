/*
 * Turns elapsed time into the progress that apply() receives, ending at exactly 1.
 */
#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/node/Action.h"

void Interval::start(Node& target) {
  elapsed_ = 0;
  saveStartValues(target);
}

double Interval::advance(Node& target, double seconds) {
  elapsed_ += seconds;
  const bool isOver = elapsed_ + kTimeTolerance >= durationSeconds_;
  apply(target, isOver ? 1 : float(elapsed_ / durationSeconds_));
  // The time left over: 0.25 s spent on a 0.2 s action returns 0.05.
  return isOver ? std::max(elapsed_ - durationSeconds_, 0.0) : kNotFinished;
}
