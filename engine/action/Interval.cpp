#include <algorithm>

#include "engine/action/Action.h"

void Interval::start(Node& target) {
  elapsed_ = 0;
  begin(target);
}

double Interval::advance(Node& target, double seconds) {
  elapsed_ += seconds;
  apply(target, duration_ > 0 ? float(std::min(1.0, elapsed_ / duration_)) : 1);
  return elapsed_ >= duration_ ? elapsed_ - duration_ : kRunning;
}
