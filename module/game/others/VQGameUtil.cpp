#include "module/game/others/VQGameUtil.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace {

constexpr int64_t kWan = 10'000;

std::string wanText(int64_t tenths) {
  std::string text = std::to_string(tenths / 10);
  if (tenths % 10) text += "." + std::to_string(tenths % 10);
  return text + "万";
}

bool isPlain(char32_t letter) {
  const auto among = [letter](char32_t first, char32_t last) {
    return first <= letter && letter <= last;
  };
  return among('0', '9') || among('a', 'z') || among('A', 'Z') || among(0x4E00, 0x9FBF);
}

}  // namespace

std::string VQGameUtil::formatMatchRank(int64_t rank, bool up) {
  return rank < kWan ? std::to_string(rank) : wanText((rank / 100 + (up ? 9 : 5)) / 10);
}

std::string VQGameUtil::formatMatchCount(int64_t count) {
  if (count < kWan) return std::to_string(count);
  const int64_t tenths = (count / 100 + 9) / 10;
  return wanText(tenths < 100 ? tenths : tenths / 10 * 10);
}

bool VQGameUtil::containSpecChar(std::string_view text) {
  return !std::ranges::all_of(decodeUtf8(text), isPlain);
}

int VQGameUtil::getStingGBKLength(std::string_view text) {
  int length = 0;
  for (const char32_t letter : decodeUtf8(text))
    length += letter < 0x80 ? 1 : letter < 0x10000 ? 2 : 4;
  return length;
}
