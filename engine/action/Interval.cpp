#include <algorithm>

#include "engine/action/Action.h"

namespace {
// Sixty frames of 1/60 s are one second, whatever the sum of the fractions says.
constexpr double kSlack = 1e-6;
}  // namespace

void Interval::start(Node& target) {
  elapsed_ = 0;
  begin(target);
}

double Interval::advance(Node& target, double seconds) {
  elapsed_ += seconds;
  const bool ends = elapsed_ + kSlack >= duration_;
  apply(target, ends ? 1 : float(elapsed_ / duration_));
  return ends ? std::max(elapsed_ - duration_, 0.0) : kRunning;
}
