#include "module/public/script/utils/Amounts.h"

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
  const bool inYi = style.yi && count >= kYi;
  const int64_t unit = inYi ? kYi : kWan;
  std::string text = std::to_string(count / unit);
  int64_t part = count % unit;
  for (int i = 0; i < style.decimals; ++i) part *= 10;
  if (part >= unit) text += textf(".%0*d", style.decimals, int(part / unit));
  return text + (inYi ? style.yi : style.wan);
}

std::string yuanText(int64_t fen) { return yuan(fen) + "元"; }

std::string RMBFormat(int64_t fen) {
  std::string text = yuan(fen);
  if (text.size() > 4) text = fen / 100 < kUsual.from ? text : amountText(fen / 100);
  if (text.size() < 3) text.resize(3, ' ');
  return text + "元";
}
