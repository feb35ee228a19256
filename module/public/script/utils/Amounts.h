// How amounts are written for the player. They are cut, never rounded, so that nobody seems to have
// more than there is.
#pragma once

#include <cstdint>
#include <string>

struct AmountStyle {
  int64_t from;  // smaller ones are written out
  int decimals;  // left out when all of them are 0
  const char* wan;
  const char* yi = nullptr;  // without it, wan goes on above 10^8
};
constexpr AmountStyle kUsual{100'000, 2, "万", "亿"};      // 99999, 10万, 12.34万, 1.10亿
constexpr AmountStyle kFontLetters{100'000, 2, "w", "y"};  // for pictures of digits
constexpr AmountStyle kAward{10'000, 1, "万"};             // 1.2万
constexpr AmountStyle kFineAward{10'000, 2, "万"};         // 1.23万
constexpr AmountStyle kWholeAward{10'000, 0, "万"};        // 1万

std::string amountText(int64_t count, const AmountStyle& style = kUsual);

std::string yuanText(int64_t fen);   // 6元, 6.5元, 0.01元
std::string RMBFormat(int64_t fen);  // on buttons: short ones are padded, 12.34万元
