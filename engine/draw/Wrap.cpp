#include "engine/draw/Wrap.h"

namespace {

constexpr std::u32string_view kClosing = U"，。！？；：、）》」』】”’…,.!?;:)]}%";
constexpr std::u32string_view kOpening = U"（《「『【“‘([{";

bool isIdeograph(char32_t c) { return c >= 0x2e80; }

bool mayBreakBetween(char32_t before, char32_t after) {
  if (before == ' ') return true;
  if (!isIdeograph(before) && !isIdeograph(after)) return false;
  return kClosing.find(after) == kClosing.npos && kOpening.find(before) == kOpening.npos;
}

}  // namespace

std::vector<TextLine> wrapText(std::u32string_view text, float width,
                               const std::function<float(char32_t)>& advance) {
  std::vector<TextLine> lines;
  // Of the current line. If they are equal, it has no place to break yet.
  size_t start = 0, breakAt = 0;
  float filled = 0;
  auto endLine = [&](size_t end) {
    auto line = text.substr(start, end - start);
    if (width > 0) line = line.substr(0, line.find_last_not_of(' ') + 1);
    float length = 0;
    for (auto character : line) length += advance(character);
    lines.push_back({std::u32string(line), length, start});
  };
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\n') {
      endLine(i);
      start = breakAt = i + 1;
      filled = 0;
      continue;
    }
    if (i > start && mayBreakBetween(text[i - 1], text[i])) breakAt = i;
    filled += advance(text[i]);
    if (width <= 0 || filled <= width + 0.01f || i == start || text[i] == ' ') continue;
    if (breakAt == start) breakAt = i;
    endLine(breakAt);
    start = breakAt;
    filled = 0;
    i = start - 1;  // the moved characters are measured again
  }
  endLine(text.size());
  return lines;
}
