// Formats numbers, prices and durations for the player. Amounts are rounded down, so that a player
// never seems to have more than he has.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct AmountStyle {
  int64_t minWithUnit;           // smaller numbers have no unit
  int decimals;                  // left out if all of them are 0
  const char* wanUnit;           // the unit for 10,000
  const char* yiUnit = nullptr;  // the unit for 100 million; null for 亿
};
constexpr AmountStyle kUsualAmountStyle{100'000, 2, "万", "亿"};  // 99999, 10万, 12.34万, 1.10亿
constexpr AmountStyle kBitmapFontAmountStyle{100'000, 2, "w",
                                             "y"};         // for bitmap fonts without 万 and 亿
constexpr AmountStyle kAwardAmountStyle{10'000, 1, "万"};  // 1.2万
constexpr AmountStyle kTwoDecimalsAmountStyle{10'000, 2, "万"};    // 1.23万
constexpr AmountStyle kNoDecimalsAmountStyle{10'000, 0, "万"};     // 1万
constexpr AmountStyle kFullAmountStyle{100'000'000, 2, "", "亿"};  // 99999999, 1.10亿

std::string amountText(int64_t amount, const AmountStyle& style = kUsualAmountStyle);
std::string atMostText(int64_t amount, int64_t limit);    // 5, 99, 99+
std::string progressText(int64_t current, int64_t goal);  // 3/10; at most 10/10

// 6元, 6.5元, 0.01元. `suffix` replaces the unit: 6元购买.
std::string yuanText(int64_t fen, std::string_view suffix = "元");
std::string yuanBalanceText(int64_t fen);  // what a player has: 6元, 12.34元, 12.34万元
std::string RMBFormat(int64_t fen);  // the same for buttons: short prices are padded with spaces

// Formats a duration in seconds. For dates, see VQTimeUtil.
enum class TimeStyle {
  Clock,        // 01:02:05, 100:00:00
  ShortClock,   // 02:05, 01:02:05
  DaysOrClock,  // 1天1小时, 23:59:59
  ThreeUnits,   // 1天01时01分, 01时01分01秒
  TwoUnits,     // 1天01小时, 01小时01分, 01分01秒
  Hours,        // 1天1小时 (also for exactly a day), 5小时, 小于1小时
  Rough,        // 1天1小时, 5小时, 3分钟, 小于1分钟
};
std::string timeText(int64_t seconds, TimeStyle style = TimeStyle::Clock);
