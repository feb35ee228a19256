/*
 * Splits a line into words and sorts them by their form into the fields of a LayoutLine. Quotes
 * and escapes are resolved first, and a word remembers where its quoted part began, because quoted
 * characters must not be taken for the syntax of a size, position or attribute. The first word is
 * the kind; the others are tested against the possible forms in a fixed order, and the first form
 * that fits decides.
 */
#include "engine/layout/LayoutLine.h"

#include <charconv>

#include "engine/core/Text.h"

namespace {

std::optional<float> readNumber(std::string_view text) {
  float number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // from_chars() stops at the first character that doesn't fit, so "12px" is only rejected by
  // comparing the end. An empty text is an error too.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return number;
}

// Words end at a space that isn't in quotes.
struct Word {
  // Without the quotation marks, and with escapes already replaced.
  std::string text;
  size_t quoteStart = std::string::npos;  // where the quoted part began
};

std::vector<Word> readWords(std::string_view line) {
  std::vector<Word> words;
  bool isInWord = false, isQuoted = false;
  for (size_t i = 0; i < line.size(); ++i) {
    char c = line[i];
    if (!isQuoted && c == ' ') {
      isInWord = false;
      continue;
    }
    // A quotation mark also starts a word, so "" gives an empty word rather than none.
    if (!std::exchange(isInWord, true)) words.emplace_back();
    auto& word = words.back();
    if (c == '"') {
      isQuoted = !isQuoted;
      // An index into the text without quotation marks: for key="a b" it is 4.
      if (isQuoted) word.quoteStart = word.text.size();
      continue;
    }
    // In quotes, \n is a line break, and a backslash before another character gives that
    // character. Skipping ahead here keeps an escaped quotation mark from ending the quoted part.
    if (isQuoted && c == '\\' && i + 1 < line.size()) c = line[++i] == 'n' ? '\n' : line[i];
    word.text += c;
  }
  if (isQuoted) throw LayoutError("a quotation mark is missing");
  return words;
}

bool isFileName(std::string_view word) { return word.find_first_of("./") != word.npos; }

}  // namespace

std::optional<Size> readSize(std::string_view text) {
  const size_t separator = text.find('x');
  if (separator == text.npos) return {};
  auto width = readNumber(text.substr(0, separator)),
       height = readNumber(text.substr(separator + 1));
  // "800x420" is a size, but "box" also contains an x and must remain usable as a name, so this
  // returns nothing instead of throwing.
  if (!width || !height) return {};
  return Size{*width, *height};
}

std::vector<float> readNumbers(std::string_view text) {
  std::vector<float> numbers;
  for (auto& piece : split(text, ",")) {
    auto number = readNumber(piece);
    if (!number) throw LayoutError("not a number: " + std::string(text));
    numbers.push_back(*number);
  }
  return numbers;
}

namespace {

// One coordinate: a fraction of the available space, and points from there.
std::pair<float, float> readCoordinate(std::string_view text, std::string_view farSideName) {
  // "right-22" gives {1, -22}, "middle" gives {0.5, 0} and "40" gives {0, 40}.
  float fraction = 0;
  for (auto [sideName, sideFraction] :
       {std::pair<std::string_view, float>{"middle", 0.5f}, {farSideName, 1}}) {
    if (!text.starts_with(sideName)) continue;
    fraction = sideFraction;
    text.remove_prefix(sideName.size());
    if (text.empty()) return {fraction, 0};
    // from_chars() accepts a minus sign but no plus sign.
    if (text[0] == '+') text.remove_prefix(1);
    break;
  }
  return {fraction, readNumbers(text)[0]};
}

LayoutPosition readPosition(std::string_view word) {
  const auto coordinates = split(word.substr(1), ",");
  if (coordinates.size() != 2)
    throw LayoutError("a position is written as @x,y, not " + std::string(word));
  const auto [fractionX, offsetX] = readCoordinate(coordinates[0], "right");
  const auto [fractionY, offsetY] = readCoordinate(coordinates[1], "top");
  return {{fractionX, fractionY}, {offsetX, offsetY}};
}

}  // namespace

LayoutLine::LayoutLine(std::string_view line) {
  int wordNumber = 0;
  for (auto& [word, quoteStart] : readWords(line)) {
    ++wordNumber;
    const size_t equalsIndex = word.find('=');
    if (wordNumber == 1) {
      kind = word;
    } else if (quoteStart == 0) {
      // Tested before the other forms, so that a quoted text may contain = or @ or look like a
      // size.
      text = word;
    } else if (equalsIndex < quoteStart && equalsIndex != word.npos) {
      // The = must come before the quoted part, and the first one separates key and value. Without
      // quotes quoteStart is npos, so any index is smaller.
      attributes.emplace_back(word.substr(0, equalsIndex), word.substr(equalsIndex + 1));
    } else if (word[0] == '@') {
      // The word has a first character to test: an empty word can only come from quotes, which are
      // handled above.
      position = readPosition(word);
    } else if (auto parsedSize = readSize(word)) {
      size = *parsedSize;
    } else if (isFileName(word)) {
      fileNames.push_back(word);
    } else if (wordNumber == 2) {
      // A name must directly follow the kind. In "Label 100x20 big", big is the third word and
      // becomes a flag.
      name = word;
    } else {
      attributes.emplace_back(word, "true");
    }
  }
}

std::string LayoutLine::fileName(size_t index) const {
  return index < fileNames.size() ? fileNames[index] : "";
}

std::string LayoutLine::attribute(std::string_view key) const {
  // If a key occurs twice, the first value is returned.
  for (auto& [attributeName, value] : attributes)
    if (attributeName == key) return value;
  return "";
}
