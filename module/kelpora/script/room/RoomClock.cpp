#include "module/kelpora/script/room/RoomClock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "module/kelpora/script/utils/Units.h"

namespace {
constexpr double kJump = 0.5, kHurry = 0.1;
}

double RoomClock::at(const Value& time) const {
  return time.isNull() ? now_ : secondsOf(time) - offset_;
}

void RoomClock::set(double seconds) {
  now_ = seconds;
  behind_ = offset_ = beforeSeason_ = 0;
  started_ = true;
}

void RoomClock::restart() {
  const double before = now_ + offset_;
  set(0);
  beforeSeason_ = before;
}

void RoomClock::sync(const Value& time, double underWay) {
  const double season = std::exchange(beforeSeason_, 0), seconds = secondsOf(time);
  if (std::abs(seconds - season - now_) < std::abs(seconds - now_)) offset_ = season;
  behind_ = at(time) - now_;
  if (behind_ < 0) behind_ = std::min(0., behind_ + underWay);
  if (std::abs(behind_) >= kJump) now_ += std::exchange(behind_, 0);
}

void RoomClock::advanceBy(double seconds) {
  if (!started_ || seconds <= 0) return;
  const double madeUp = std::clamp(behind_, -seconds * kHurry, seconds * kHurry);
  behind_ -= madeUp;
  now_ += seconds + madeUp;
}
