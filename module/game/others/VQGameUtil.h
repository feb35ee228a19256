// For tournaments: formats ranks and numbers of players, and checks names.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct VQGameUtil {
  // 9999, 1.2万. Rounds to the nearest tenth, or up with `roundUp`, for another player's rank.
  static std::string formatMatchRank(int64_t rank, bool roundUp = false);
  static std::string formatMatchCount(int64_t count);  // 1.3万 of 12345, 12万 of 123456

  static bool containSpecChar(std::string_view text);  // anything but letters, digits and Chinese
  // In bytes of the GBK encoding: a Chinese character counts as two.
  static int getStingGBKLength(std::string_view text);
};
