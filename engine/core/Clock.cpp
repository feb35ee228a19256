#include "engine/core/Clock.h"

#include <time.h>

#include <chrono>
#include <cmath>
#include <optional>

namespace {
std::optional<double> stoppedAt;   // the steady clock's reading while it stands still
double steadyShift = 0;            // keeps it from jumping when it runs again
std::optional<int64_t> wallShift;  // a wall clock that was set runs beside the steady one

template <class Clock, class Unit>
auto now() {
  return std::chrono::duration_cast<Unit>(Clock::now().time_since_epoch()).count();
}

// A device that slept was away: the time counts. The library's clock stands still there on some
// systems; on the others it is the right one.
double bootSeconds() {
#ifdef CLOCK_BOOTTIME
  timespec time{};
  if (clock_gettime(CLOCK_BOOTTIME, &time) == 0)
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
#endif
  return now<std::chrono::steady_clock, std::chrono::duration<double>>();
}

double runningSeconds() { return bootSeconds() + steadyShift; }

int64_t steadyMillis() { return std::llround(steadySeconds() * 1000); }
}  // namespace

double steadySeconds() { return stoppedAt ? *stoppedAt : runningSeconds(); }

int64_t wallMillis() {
  if (wallShift) return *wallShift + steadyMillis();
  return now<std::chrono::system_clock, std::chrono::milliseconds>();
}

void stopClocks(int64_t wallMillis) {
  stoppedAt = steadySeconds();
  setWallMillis(wallMillis);
}

void advanceClocks(double seconds) {
  if (stoppedAt) *stoppedAt += seconds;
}

void setWallMillis(int64_t millis) { wallShift = millis - steadyMillis(); }

void resumeClocks() {
  if (stoppedAt) steadyShift += *stoppedAt - runningSeconds();
  stoppedAt.reset();
  wallShift.reset();
}
