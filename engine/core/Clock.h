// The clocks of the program. The steady clock measures durations, including the time that the
// device sleeps, and is never set. The wall clock gives the date.
//
// Off screen, as in tests and walks, the Director stops both and advances them in each frame.
#pragma once

#include <cstdint>

double steadySeconds();
int64_t wallMillis();  // since 1970 UTC

constexpr int64_t kSecondsPerHour = 3600, kSecondsPerDay = 24 * kSecondsPerHour;
constexpr int64_t kMillisPerHour = 1000 * kSecondsPerHour, kMillisPerDay = 24 * kMillisPerHour;

// Tolerance when times are compared. With it, 60 frames of 1/60 s are one second in spite of
// rounding errors.
constexpr double kTimeTolerance = 1e-6;

// Stops both clocks. Then only advanceClocks() moves them.
void stopClocks(int64_t wallMillis);
void advanceClocks(double seconds);
void setWallMillis(int64_t millis);
void resumeClocks();

// A Wednesday afternoon in Beijing, at night in America. All tests and walks start at this time,
// because some features exist only at noon, in the evening or at the end of a month.
constexpr int64_t kTestStartMillis = 1'781'076'600'000;
