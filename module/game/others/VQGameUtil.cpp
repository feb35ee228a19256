/*
 * Formats numbers from 10,000 on in units of 万 with integer arithmetic, and checks names letter by
 * letter after decoding them from UTF-8.
 */
#include "module/game/others/VQGameUtil.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace {

constexpr int64_t kWan = 10'000;  // the Chinese unit 万

// Leaves out a zero after the point: 20 tenths give 2万.
std::string wanText(int64_t tenthsOfWan) {
  std::string text = std::to_string(tenthsOfWan / 10);
  if (tenthsOfWan % 10) text += "." + std::to_string(tenthsOfWan % 10);
  return text + "万";
}

bool isAllowed(char32_t letter) {
  const auto isBetween = [letter](char32_t first, char32_t last) {
    return first <= letter && letter <= last;
  };
  return isBetween('0', '9') || isBetween('a', 'z') || isBetween('A', 'Z') ||
         isBetween(0x4E00, 0x9FBF);
}

}  // namespace

std::string VQGameUtil::formatMatchRank(int64_t rank, bool roundUp) {
  // For 12345, 123 + 5 = 128 gives 12 tenths, so 1.2万. With `roundUp`, 123 + 9 = 132 gives 1.3万.
  return rank < kWan ? std::to_string(rank) : wanText((rank / 100 + (roundUp ? 9 : 5)) / 10);
}

std::string VQGameUtil::formatMatchCount(int64_t count) {
  if (count < kWan) return std::to_string(count);
  const int64_t tenthsOfWan = (count / 100 + 9) / 10;
  // From 10万 on, the tenth is dropped: 123456 gives 124 tenths, then 120, so 12万.
  return wanText(tenthsOfWan < 100 ? tenthsOfWan : tenthsOfWan / 10 * 10);
}

bool VQGameUtil::containSpecChar(std::string_view text) {
  // Spaces and punctuation count as special. An empty text has none.
  return !std::ranges::all_of(decodeUtf8(text), isAllowed);
}

int VQGameUtil::getStingGBKLength(std::string_view text) {
  int length = 0;
  for (const char32_t letter : decodeUtf8(text))
    length += letter < 0x80 ? 1 : letter < 0x10000 ? 2 : 4;
  return length;
}
