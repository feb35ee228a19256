#include "module/kelpora/script/room/RoomClock.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double kJump = 0.5, kHurry = 0.1;
}

void RoomClock::set(double seconds) {
  now_ = seconds;
  behind_ = 0;
  started_ = true;
}

void RoomClock::hear(double seconds) {
  if (std::abs(seconds - now_) >= kJump) return set(seconds);
  behind_ = seconds - now_;
}

void RoomClock::pass(double seconds) {
  if (!started_ || seconds <= 0) return;
  const double madeUp = std::clamp(behind_, -seconds * kHurry, seconds * kHurry);
  behind_ -= madeUp;
  now_ += seconds + madeUp;
}
