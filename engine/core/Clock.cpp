#include "engine/core/Clock.h"

#include <time.h>

#include <chrono>
#include <cmath>
#include <optional>

namespace {
std::optional<double> stoppedClockSeconds;  // the time of the steady clock while it is stopped
double steadyShiftSeconds = 0;              // prevents a jump when the clock runs again
// If the wall clock was set: its difference to the steady one.
std::optional<int64_t> wallShiftMillis;

template <class Clock, class Unit>
auto now() {
  return std::chrono::duration_cast<Unit>(Clock::now().time_since_epoch()).count();
}

// Includes the time that the device sleeps. On systems with CLOCK_BOOTTIME the library's steady
// clock excludes it, on others it doesn't.
double bootSeconds() {
#ifdef CLOCK_BOOTTIME
  timespec time{};
  if (clock_gettime(CLOCK_BOOTTIME, &time) == 0)
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
#endif
  return now<std::chrono::steady_clock, std::chrono::duration<double>>();
}

double runningClockSeconds() { return bootSeconds() + steadyShiftSeconds; }

int64_t steadyMillis() { return std::llround(steadySeconds() * 1000); }
}  // namespace

double steadySeconds() {
  return stoppedClockSeconds ? *stoppedClockSeconds : runningClockSeconds();
}

int64_t wallMillis() {
  if (wallShiftMillis) return *wallShiftMillis + steadyMillis();
  return now<std::chrono::system_clock, std::chrono::milliseconds>();
}

void stopClocks(int64_t wallMillis) {
  stoppedClockSeconds = steadySeconds();
  setWallMillis(wallMillis);
}

void advanceClocks(double seconds) {
  if (stoppedClockSeconds) *stoppedClockSeconds += seconds;
}

void setWallMillis(int64_t millis) { wallShiftMillis = millis - steadyMillis(); }

void resumeClocks() {
  if (stoppedClockSeconds) steadyShiftSeconds += *stoppedClockSeconds - runningClockSeconds();
  stoppedClockSeconds.reset();
  wallShiftMillis.reset();
}
