// Breaks a text into lines: Latin at spaces, Chinese anywhere except before a closing or after an
// opening mark. A word wider than a line is broken where the line ends.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct TextLine {
  std::u32string text;
  float width = 0;
  size_t startIndex = 0;  // index of its first character in the whole text
};

// Width 0 breaks only at line feeds. There is always at least one line.
std::vector<TextLine> wrapText(std::u32string_view text, float maxWidth,
                               const std::function<float(char32_t)>& characterWidth);
