// Measures times for the ratios that the benchmarks print.
#pragma once

#include <algorithm>
#include <ctime>
#include <vector>

// Returns the processor time that 'work' needs, since the machine may be busy with other programs.
inline double measureMillis(const auto& work) {
  const std::clock_t start = std::clock();
  work();
  return double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
}

inline double median(std::vector<double> values) {
  std::ranges::nth_element(values, values.begin() + values.size() / 2);
  return values[values.size() / 2];
}
