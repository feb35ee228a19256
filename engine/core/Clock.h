// The two clocks everybody reads. The steady one measures intervals, a sleep of the device
// included, and is never set; the wall clock tells dates. Tests and walks set both; the Director
// moves them when it runs on its own time.
#pragma once

#include <cstdint>

double steadySeconds();
int64_t wallMillis();  // since 1970 UTC

// Sixty frames of 1/60 s are one second, whatever the sum of the fractions says.
constexpr double kTimeSlack = 1e-6;

// From now on the clocks stand still and move only by advanceClocks().
void stopClocks(int64_t wallMillis);
void advanceClocks(double seconds);
void setWallMillis(int64_t millis);
void resumeClocks();

// A Wednesday's afternoon in Beijing, the night in America: tests and walks begin then, whenever
// they run, since some things are only there at noon, in the evening or at the end of a month.
constexpr int64_t kQuietHour = 1'781'076'600'000;
