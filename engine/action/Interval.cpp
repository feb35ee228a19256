/*
 * Turns passed time into progress from 0 to 1 and returns the time that is left when the duration
 * is over.
 */
#include <algorithm>

#include "engine/action/Action.h"
#include "engine/core/Clock.h"

void Interval::start(Node& target) {
  elapsed_ = 0;
  begin(target);
}

double Interval::advance(Node& target, double seconds) {
  elapsed_ += seconds;
  const bool isOver = elapsed_ + kTimeSlack >= duration_;
  apply(target, isOver ? 1 : float(elapsed_ / duration_));
  // Within the slack the difference can be just below 0, which would be taken for a running
  // action, so it is raised to 0.
  return isOver ? std::max(elapsed_ - duration_, 0.0) : kRunning;
}
