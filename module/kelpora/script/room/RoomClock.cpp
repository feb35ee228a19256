#include "module/kelpora/script/room/RoomClock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "module/kelpora/script/utils/Units.h"

namespace {
constexpr double kMinJumpSeconds = 0.5, kMaxSpeedChange = 0.1;
}

double RoomClock::at(const Value& time) const {
  return time.isNull() ? now_ : secondsOf(time) - offset_;
}

void RoomClock::set(double seconds) {
  now_ = seconds;
  secondsBehind_ = offset_ = previousSeasonTime_ = 0;
  isStarted_ = true;
}

void RoomClock::restart() {
  const double previousTime = now_ + offset_;
  set(0);
  previousSeasonTime_ = previousTime;
}

void RoomClock::sync(const Value& time, double maxDelay) {
  const double previousTime = std::exchange(previousSeasonTime_, 0), seconds = secondsOf(time);
  if (std::abs(seconds - previousTime - now_) < std::abs(seconds - now_)) offset_ = previousTime;
  secondsBehind_ = at(time) - now_;
  if (secondsBehind_ < 0) secondsBehind_ = std::min(0., secondsBehind_ + maxDelay);
  if (std::abs(secondsBehind_) >= kMinJumpSeconds) now_ += std::exchange(secondsBehind_, 0);
}

void RoomClock::advanceBy(double seconds) {
  if (!isStarted_ || seconds <= 0) return;
  const double correction =
      std::clamp(secondsBehind_, -seconds * kMaxSpeedChange, seconds * kMaxSpeedChange);
  secondsBehind_ -= correction;
  now_ += seconds + correction;
}
