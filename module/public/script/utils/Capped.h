// As much of a count as anybody can own. Whatever is added to one at the end of 64 bits overflows,
// and no honest server says so much.
#pragma once

#include <algorithm>
#include <cstdint>

inline int64_t capped(int64_t count) {
  constexpr int64_t kMost = 10'000'000'000'000'000;
  return std::clamp(count, -kMost, kMost);
}
