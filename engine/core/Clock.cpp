#include "engine/core/Clock.h"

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

double runningSeconds() {
  return now<std::chrono::steady_clock, std::chrono::duration<double>>() + steadyShift;
}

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

void freeClocks() {
  if (stoppedAt) steadyShift += *stoppedAt - runningSeconds();
  stoppedAt.reset();
  wallShift.reset();
}
