#include "engine/layout/LayoutLine.h"

#include <charconv>

#include "engine/core/Text.h"

namespace {

std::optional<float> readNumber(std::string_view text) {
  float number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return number;
}

// Words end at a space that isn't in quotes.
struct Word {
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
    if (!std::exchange(isInWord, true)) words.emplace_back();
    auto& word = words.back();
    if (c == '"') {
      isQuoted = !isQuoted;
      if (isQuoted) word.quoteStart = word.text.size();
      continue;
    }
    if (isQuoted && c == '\\' && i + 1 < line.size()) c = line[++i] == 'n' ? '\n' : line[i];
    word.text += c;
  }
  if (isQuoted) throw LayoutError("a quotation mark is missing");
  return words;
}

bool isPicture(std::string_view word) { return word.find_first_of("./") != word.npos; }

}  // namespace

std::optional<Size> readSize(std::string_view text) {
  const size_t x = text.find('x');
  if (x == text.npos) return {};
  auto width = readNumber(text.substr(0, x)), height = readNumber(text.substr(x + 1));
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
std::pair<float, float> readCoordinate(std::string_view text, std::string_view farSide) {
  float fraction = 0;
  for (auto [side, sideFraction] :
       {std::pair<std::string_view, float>{"middle", 0.5f}, {farSide, 1}}) {
    if (!text.starts_with(side)) continue;
    fraction = sideFraction;
    text.remove_prefix(side.size());
    if (text.empty()) return {fraction, 0};
    if (text[0] == '+') text.remove_prefix(1);
    break;
  }
  return {fraction, readNumbers(text)[0]};
}

LayoutPosition readPosition(std::string_view word) {
  const auto coordinates = split(word.substr(1), ",");
  if (coordinates.size() != 2)
    throw LayoutError("a position is written as @x,y, not " + std::string(word));
  const auto [x, right] = readCoordinate(coordinates[0], "right");
  const auto [y, up] = readCoordinate(coordinates[1], "top");
  return {{x, y}, {right, up}};
}

}  // namespace

LayoutLine::LayoutLine(std::string_view line) {
  int wordNumber = 0;
  for (auto& [word, quoteStart] : readWords(line)) {
    ++wordNumber;
    const size_t equals = word.find('=');
    if (wordNumber == 1) {
      kind = word;
    } else if (quoteStart == 0) {
      text = word;
    } else if (equals < quoteStart && equals != word.npos) {
      attributes.emplace_back(word.substr(0, equals), word.substr(equals + 1));
    } else if (word[0] == '@') {
      position = readPosition(word);
    } else if (auto parsedSize = readSize(word)) {
      size = *parsedSize;
    } else if (isPicture(word)) {
      pictures.push_back(word);
    } else if (wordNumber == 2) {
      name = word;
    } else {
      attributes.emplace_back(word, "true");
    }
  }
}

std::string LayoutLine::picture(size_t index) const {
  return index < pictures.size() ? pictures[index] : "";
}

std::string LayoutLine::attribute(std::string_view key) const {
  for (auto& [name, value] : attributes)
    if (name == key) return value;
  return "";
}
