// How tournaments write ranks and numbers of players, and what they accept as a name.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct VQGameUtil {
  // 9999, 1.2万. To the nearest tenth or, where somebody else's rank counts, to the next one.
  static std::string formatMatchRank(int64_t rank, bool up = false);
  static std::string formatMatchCount(int64_t count);  // 1.3万 of 12345, 12万 of 123456

  static bool containSpecChar(std::string_view text);   // anything but letters, digits and Chinese
  static int getStingGBKLength(std::string_view text);  // Chinese and other wide ones count twice
};
