/*
 * Turns amounts, prices in fen and durations into short texts, using integer division throughout,
 * so that digits are cut off and never rounded up. The price functions share yuanNumber(), and
 * large balances pass through amountText() as whole yuan.
 */
#include "module/public/script/utils/Amounts.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"

namespace {

std::string yuanNumber(int64_t fen) {
  const std::string wholeYuan = std::to_string(fen / 100);
  const int restFen = int(fen % 100);
  // 600 gives 6, 650 gives 6.5, and 605 goes on to the two-digit form, 6.05.
  if (restFen % 10 == 0)
    return restFen ? textf("%s.%d", wholeYuan.c_str(), restFen / 10) : wholeYuan;
  return textf("%s.%02d", wholeYuan.c_str(), restFen);
}

}  // namespace

std::string amountText(int64_t amount, const AmountStyle& style) {
  if (amount < style.minWithUnit) return std::to_string(amount);
  constexpr int64_t kWan = 10'000, kYi = 100'000'000;
  // From 100 million on, the style's own number of decimals no longer counts: there are always
  // two.
  const bool usesYi = amount >= kYi;
  const int64_t unitValue = usesYi ? kYi : kWan;
  std::string text = std::to_string(amount / unitValue);
  int64_t remainder = amount % unitValue;
  const int decimals = usesYi ? 2 : style.decimals;
  // For 123456 with two decimals, the remainder 3456 becomes 345600, and divided by 10,000 that is
  // 34: 12.34万. For 100050 it becomes only 5000, less than the unit, so the decimals are left out:
  // 10万.
  for (int i = 0; i < decimals; ++i) remainder *= 10;
  if (remainder >= unitValue) text += textf(".%0*d", decimals, int(remainder / unitValue));
  return text + (!usesYi ? style.wanUnit : style.yiUnit ? style.yiUnit : "亿");
}

std::string atMostText(int64_t amount, int64_t limit) {
  return amount > limit ? std::to_string(limit) + "+" : std::to_string(amount);
}

std::string progressText(int64_t current, int64_t goal) {
  return std::to_string(std::min(current, goal)) + "/" + std::to_string(goal);
}

std::string yuanText(int64_t fen, std::string_view suffix) {
  return yuanNumber(fen).append(suffix);
}

std::string yuanBalanceText(int64_t fen) {
  const int64_t wholeYuan = fen / 100;
  // From 100,000 yuan on, the fen are dropped: 12345678 fen are 123456 yuan, shown as 12.34万元.
  return wholeYuan < kUsualAmountStyle.minWithUnit ? yuanText(fen) : amountText(wholeYuan) + "元";
}

std::string RMBFormat(int64_t fen) {
  std::string text = yuanNumber(fen);
  if (text.size() > 4) return yuanBalanceText(fen);
  // Pads before the unit is added: "6" becomes "6  元", while "6.5" is long enough already.
  if (text.size() < 3) text.resize(3, ' ');
  return text + "元";
}

std::string timeText(int64_t seconds, TimeStyle style) {
  // A time that has already passed counts as 0.
  const int64_t duration = std::max<int64_t>(seconds, 0);
  const int days = int(duration / kSecondsPerDay),
            hours = int(duration % kSecondsPerDay / kSecondsPerHour),
            minutes = int(duration % kSecondsPerHour / 60), secondOfMinute = int(duration % 60);
  const std::string daysText = days ? textf("%d天", days) : "",
                    hoursText = hours ? textf("%d小时", hours) : "";
  switch (style) {
    case TimeStyle::Clock:
      // Uses the total hours, not the hours of the day, so that long durations run past 24.
      return textf("%02d:%02d:%02d", int(duration / kSecondsPerHour), minutes, secondOfMinute);
    case TimeStyle::ShortClock:
      return duration < kSecondsPerHour ? textf("%02d:%02d", minutes, secondOfMinute)
                                        : timeText(duration);
    case TimeStyle::DaysOrClock:
      // Exactly one day is still 24:00:00. A second more gives 1天, since zero hours are left out.
      return duration > kSecondsPerDay ? daysText + hoursText : timeText(duration);
    case TimeStyle::ThreeUnits:
      return days ? textf("%d天%02d时%02d分", days, hours, minutes)
                  : textf("%02d时%02d分%02d秒", hours, minutes, secondOfMinute);
    case TimeStyle::TwoUnits:
      if (days) return textf("%d天%02d小时", days, hours);
      return hours ? textf("%02d小时%02d分", hours, minutes)
                   : textf("%02d分%02d秒", minutes, secondOfMinute);
    case TimeStyle::Hours:
      if (duration < kSecondsPerHour) return "小于1小时";
      // Hours are 0 here only after whole days, as less than an hour has returned above. Two days
      // and 30 minutes give 2天1小时.
      return daysText + (hours ? hoursText : "1小时");
    case TimeStyle::Rough:
      if (duration < 60) return "小于1分钟";
      return duration < kSecondsPerHour ? textf("%d分钟", minutes) : daysText + hoursText;
  }
  return "";
}
