/*
 * Keeps the room's time running between server messages. sync measures how far it is off, and
 * advanceBy works small differences off over the next frames. Until set or restart has been
 * called, advanceBy does nothing.
 */
#include "module/kelpora/script/room/RoomClock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "module/kelpora/script/utils/Units.h"

namespace {
constexpr double kMinJumpSeconds = 0.5, kMaxSpeedChange = 0.1;
}

double RoomClock::toRoomTime(const Value& serverMillis) const {
  return serverMillis.isNull() ? now_ : secondsFromMillis(serverMillis) - seasonOffset_;
}

void RoomClock::set(double seconds) {
  now_ = seconds;
  secondsBehind_ = seasonOffset_ = previousSeasonEnd_ = 0;
  isStarted_ = true;
}

void RoomClock::restart() {
  const double previousSeasonEnd = now_ + seasonOffset_;
  set(0);
  previousSeasonEnd_ = previousSeasonEnd;
}

void RoomClock::sync(const Value& serverMillis, double maxAgeSeconds) {
  const double previousSeasonEnd = std::exchange(previousSeasonEnd_, 0),
               serverSeconds = secondsFromMillis(serverMillis);
  // After a restart at 600 the server may count on or begin anew. With now_ at 5, a server time of
  // 605 fits the old count, so the offset becomes 600, while a server time of 5 leaves it at 0.
  if (std::abs(serverSeconds - previousSeasonEnd - now_) < std::abs(serverSeconds - now_))
    seasonOffset_ = previousSeasonEnd;
  secondsBehind_ = toRoomTime(serverMillis) - now_;
  // Messages may be late: with a maximum age of 2, a clock that is 1.5 ahead counts as right, and
  // one that is 3 ahead as 1 ahead.
  if (secondsBehind_ < 0) secondsBehind_ = std::min(0., secondsBehind_ + maxAgeSeconds);
  if (std::abs(secondsBehind_) >= kMinJumpSeconds) now_ += std::exchange(secondsBehind_, 0);
}

void RoomClock::advanceBy(double seconds) {
  if (!isStarted_ || seconds <= 0) return;
  // At most a tenth of the frame's time, so the clock never stands still or runs back here.
  // Catching up 0.4 seconds takes about 4.
  const double correction =
      std::clamp(secondsBehind_, -seconds * kMaxSpeedChange, seconds * kMaxSpeedChange);
  secondsBehind_ -= correction;
  now_ += seconds + correction;
}
