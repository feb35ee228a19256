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
  size_t quote = std::string::npos;  // where the quoted part began
};

std::vector<Word> readWords(std::string_view line) {
  std::vector<Word> words;
  bool inWord = false, quoted = false;
  for (size_t i = 0; i < line.size(); ++i) {
    char c = line[i];
    if (!quoted && c == ' ') {
      inWord = false;
      continue;
    }
    if (!std::exchange(inWord, true)) words.emplace_back();
    auto& word = words.back();
    if (c == '"') {
      quoted = !quoted;
      if (quoted) word.quote = word.text.size();
      continue;
    }
    if (quoted && c == '\\' && i + 1 < line.size()) c = line[++i] == 'n' ? '\n' : line[i];
    word.text += c;
  }
  if (quoted) throw LayoutError("a quotation mark is missing");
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
  for (auto& part : split(text, ",")) {
    auto number = readNumber(part);
    if (!number) throw LayoutError("not a number: " + std::string(text));
    numbers.push_back(*number);
  }
  return numbers;
}

namespace {

// One coordinate: a fraction of the available space, and points from there.
std::pair<float, float> readCoordinate(std::string_view text, std::string_view farSide) {
  float share = 0;
  for (auto [word, part] : {std::pair<std::string_view, float>{"middle", 0.5f}, {farSide, 1}}) {
    if (!text.starts_with(word)) continue;
    share = part;
    text.remove_prefix(word.size());
    if (text.empty()) return {share, 0};
    if (text[0] == '+') text.remove_prefix(1);
    break;
  }
  return {share, readNumbers(text)[0]};
}

LayoutPlace readPlace(std::string_view word) {
  const auto halves = split(word.substr(1), ",");
  if (halves.size() != 2)
    throw LayoutError("a position is written as @x,y, not " + std::string(word));
  const auto [x, right] = readCoordinate(halves[0], "right");
  const auto [y, up] = readCoordinate(halves[1], "top");
  return {{x, y}, {right, up}};
}

}  // namespace

LayoutLine::LayoutLine(std::string_view line) {
  int number = 0;
  for (auto& [word, quote] : readWords(line)) {
    ++number;
    const size_t equals = word.find('=');
    if (number == 1) {
      kind = word;
    } else if (quote == 0) {
      text = word;
    } else if (equals < quote && equals != word.npos) {
      attributes.emplace_back(word.substr(0, equals), word.substr(equals + 1));
    } else if (word[0] == '@') {
      place = readPlace(word);
    } else if (auto measured = readSize(word)) {
      size = *measured;
    } else if (isPicture(word)) {
      pictures.push_back(word);
    } else if (number == 2) {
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
