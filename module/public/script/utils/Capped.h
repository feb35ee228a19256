// Limits a count from a server to plausible values. Without this, a faulty or malicious server
// could send a number so large that additions overflow 64 bits.
#pragma once

#include <algorithm>
#include <cstdint>

inline int64_t capped(int64_t amount) {
  constexpr int64_t kMaxAmount = 10'000'000'000'000'000;
  return std::clamp(amount, -kMaxAmount, kMaxAmount);
}
