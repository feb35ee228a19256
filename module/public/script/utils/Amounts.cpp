#include "module/public/script/utils/Amounts.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"

namespace {

std::string yuan(int64_t fen) {
  const std::string whole = std::to_string(fen / 100);
  const int part = int(fen % 100);
  if (part % 10 == 0) return part ? textf("%s.%d", whole.c_str(), part / 10) : whole;
  return textf("%s.%02d", whole.c_str(), part);
}

}  // namespace

std::string amountText(int64_t count, const AmountStyle& style) {
  if (count < style.from) return std::to_string(count);
  constexpr int64_t kWan = 10'000, kYi = 100'000'000;
  const bool inYi = count >= kYi;
  const int64_t unit = inYi ? kYi : kWan;
  std::string text = std::to_string(count / unit);
  int64_t part = count % unit;
  const int decimals = inYi ? 2 : style.decimals;
  for (int i = 0; i < decimals; ++i) part *= 10;
  if (part >= unit) text += textf(".%0*d", decimals, int(part / unit));
  return text + (!inYi ? style.wan : style.yi ? style.yi : "亿");
}

std::string atMostText(int64_t count, int64_t most) {
  return count > most ? std::to_string(most) + "+" : std::to_string(count);
}

std::string progressText(int64_t done, int64_t goal) {
  return std::to_string(std::min(done, goal)) + "/" + std::to_string(goal);
}

std::string yuanText(int64_t fen, std::string_view after) { return yuan(fen).append(after); }

std::string RMBFormat(int64_t fen) {
  std::string text = yuan(fen);
  if (text.size() > 4) text = fen / 100 < kUsual.from ? text : amountText(fen / 100);
  if (text.size() < 3) text.resize(3, ' ');
  return text + "元";
}

std::string timeText(int64_t seconds, TimeStyle style) {
  const int64_t time = std::max<int64_t>(seconds, 0);
  const int d = int(time / kSecondsPerDay), h = int(time % kSecondsPerDay / kSecondsPerHour),
            m = int(time % kSecondsPerHour / 60), s = int(time % 60);
  const std::string days = d ? textf("%d天", d) : "", hours = h ? textf("%d小时", h) : "";
  switch (style) {
    case TimeStyle::Clock:
      return textf("%02d:%02d:%02d", int(time / kSecondsPerHour), m, s);
    case TimeStyle::ShortClock:
      return time < kSecondsPerHour ? textf("%02d:%02d", m, s) : timeText(time);
    case TimeStyle::DaysOrClock:
      return time > kSecondsPerDay ? days + hours : timeText(time);
    case TimeStyle::Parts:
      return d ? textf("%d天%02d时%02d分", d, h, m) : textf("%02d时%02d分%02d秒", h, m, s);
    case TimeStyle::TwoParts:
      if (d) return textf("%d天%02d小时", d, h);
      return h ? textf("%02d小时%02d分", h, m) : textf("%02d分%02d秒", m, s);
    case TimeStyle::Hours:
      return time < kSecondsPerHour ? "小于1小时" : days + hours;
    case TimeStyle::Rough:
      if (time < 60) return "小于1分钟";
      return time < kSecondsPerHour ? textf("%d分钟", m) : days + hours;
  }
  return "";
}
