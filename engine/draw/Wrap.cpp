/*
 * Splits text into lines in one pass that steps back to the last possible break when a line gets
 * too wide. Each line's width is measured again without its trailing spaces.
 */
#include "engine/draw/Wrap.h"

namespace {

constexpr std::u32string_view kClosingMarks = U"，。！？；：、）》」』】”’…,.!?;:)]}%";
constexpr std::u32string_view kOpeningMarks = U"（《「『【“‘([{";

// Includes full-width punctuation, such as 0xff0c.
bool isIdeograph(char32_t c) { return c >= 0x2e80; }

bool mayBreakBetween(char32_t previous, char32_t next) {
  if (previous == ' ') return true;
  if (!isIdeograph(previous) && !isIdeograph(next)) return false;
  return kClosingMarks.find(next) == kClosingMarks.npos &&
         kOpeningMarks.find(previous) == kOpeningMarks.npos;
}

}  // namespace

std::vector<TextLine> wrapText(std::u32string_view text, float maxWidth,
                               const std::function<float(char32_t)>& characterWidth) {
  std::vector<TextLine> lines;
  // Of the current line. If they are equal, it has no place to break yet.
  size_t lineStart = 0, breakIndex = 0;
  float filledWidth = 0;
  auto endLine = [&](size_t end) {
    auto line = text.substr(lineStart, end - lineStart);
    // For a line of spaces only, npos + 1 is 0, which leaves it empty.
    if (maxWidth > 0) line = line.substr(0, line.find_last_not_of(' ') + 1);
    float lineWidth = 0;
    for (auto character : line) lineWidth += characterWidth(character);
    lines.push_back({std::u32string(line), lineWidth, lineStart});
  };
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\n') {
      endLine(i);
      lineStart = breakIndex = i + 1;
      filledWidth = 0;
      continue;
    }
    if (i > lineStart && mayBreakBetween(text[i - 1], text[i])) breakIndex = i;
    filledWidth += characterWidth(text[i]);
    // The small tolerance absorbs rounding. A first character is accepted even if too wide, so
    // each line advances; spaces may stick out, as endLine() removes them.
    if (maxWidth <= 0 || filledWidth <= maxWidth + 0.01f || i == lineStart || text[i] == ' ')
      continue;
    if (breakIndex == lineStart) breakIndex = i;
    endLine(breakIndex);
    lineStart = breakIndex;
    filledWidth = 0;
    // With widths of 1 and a maximum of 4, "ab cd" overflows at 'd'. The line "ab" ends at index
    // 3, and 'c' is measured again.
    i = lineStart - 1;  // the moved characters are measured again
  }
  endLine(text.size());
  return lines;
}
