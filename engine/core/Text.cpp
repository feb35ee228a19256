/*
 * Formats, splits, converts and escapes texts without changing the caller's data: the functions
 * return new strings, except trim(), which returns a part of the given text. The UTF-8 readers,
 * decodeUtf8() and characterCount(), share takeCharacter(), so they agree on what one character
 * is, even in invalid input. encodeUtf8() is the way back.
 */
#include "engine/core/Text.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdio>

std::string textv(const char* format, va_list arguments) {
  // The arguments are read twice, first to measure and then to write. A va_list can't be reused
  // after the first reading, so that one gets a copy.
  va_list argumentsCopy;
  va_copy(argumentsCopy, arguments);
  // vsnprintf returns a negative number on an error, which gives an empty text here instead of a
  // huge size.
  std::string text(size_t(std::max(0, std::vsnprintf(nullptr, 0, format, argumentsCopy))), '\0');
  va_end(argumentsCopy);
  std::vsnprintf(text.data(), text.size() + 1, format, arguments);
  return text;
}

std::string textf(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::string text = textv(format, arguments);
  va_end(arguments);
  return text;
}

std::vector<std::string> split(std::string_view text, std::string_view delimiter) {
  std::vector<std::string> pieces;
  // An empty delimiter would be found at position 0 forever, so the text then stays one piece.
  while (!delimiter.empty()) {
    const size_t end = text.find(delimiter);
    if (end == text.npos) break;
    pieces.emplace_back(text.substr(0, end));
    text.remove_prefix(end + delimiter.size());
  }
  pieces.emplace_back(text);
  return pieces;
}

std::string_view trim(std::string_view text) {
  constexpr std::string_view kWhitespace = " \t\r\n\v\f";
  const size_t start = text.find_first_not_of(kWhitespace);
  if (start == text.npos) return {};
  return text.substr(start, text.find_last_not_of(kWhitespace) - start + 1);
}

// Changes only ASCII letters, in any locale.
std::string upper(std::string_view text) {
  std::string result(text);
  for (char& c : result)
    if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
  return result;
}

std::string lower(std::string_view text) {
  std::string result(text);
  for (char& c : result)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return result;
}

std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
  if (from.empty()) return text;
  // Continues behind the inserted text, so replacing "a" with "aa" ends, and doesn't replace its
  // own result.
  for (size_t position = 0; (position = text.find(from, position)) != text.npos;
       position += to.size())
    text.replace(position, from.size(), to);
  return text;
}

std::string replaceExtension(std::string_view path, std::string_view extension) {
  // Looks for the dot only in the file name: "a.b/c" with ".svg" becomes "a.b/c.svg", not "a.svg".
  const size_t nameStart = path.rfind('/') + 1;  // npos + 1 is 0
  const size_t stemLength = path.substr(nameStart).rfind('.');
  return std::string(path.substr(0, stemLength == path.npos ? stemLength : nameStart + stemLength))
      .append(extension);
}

double toNumber(std::string_view text, double fallback) {
  text = trim(text);
  // from_chars doesn't accept a leading plus.
  if (text.starts_with('+')) text.remove_prefix(1);
  // from_chars would also read words such as "inf" and "nan".
  const size_t digitIndex = text.starts_with('-') ? 1 : 0;
  if (digitIndex >= text.size() ||
      !(text[digitIndex] == '.' || (text[digitIndex] >= '0' && text[digitIndex] <= '9')))
    return fallback;
  double number = fallback;
  // Stops at the first character that doesn't fit, so "12px" gives 12. If the number is out of
  // range, from_chars leaves the fallback in place.
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

namespace {
constexpr char32_t kReplacementCharacter = 0xFFFD;

// Removes the first character from the text and returns it.
char32_t takeCharacter(std::string_view& text) {
  // The text must not be empty. The leading bits of the first byte give the length in bytes; 0
  // marks a byte that can't start a character.
  const auto firstByte = uint8_t(text[0]);
  const size_t length = firstByte < 0x80       ? 1
                        : firstByte >> 5 == 6  ? 2
                        : firstByte >> 4 == 14 ? 3
                        : firstByte >> 3 == 30 ? 4
                                               : 0;
  char32_t character = length == 1 ? firstByte : firstByte & (0x7F >> length);
  bool isValid = length > 0 && length <= text.size();
  for (size_t i = 1; isValid && i < length; ++i) {
    isValid = (uint8_t(text[i]) & 0xC0) == 0x80;
    character = character << 6 | (uint8_t(text[i]) & 0x3F);
  }
  // The lowest character that needs each length, indexed by the length. A longer form than needed
  // is invalid: the bytes C0 80 would give 0, which is below 0x80.
  constexpr char32_t kLowestCharacters[] = {0, 0, 0x80, 0x800, 0x10000};
  isValid = isValid && character >= kLowestCharacters[length] && character <= 0x10FFFF &&
            (character < 0xD800 || character > 0xDFFF);
  // After an error only one byte is skipped, so a valid character right behind it is still read.
  text.remove_prefix(isValid ? length : 1);
  return isValid ? character : kReplacementCharacter;
}
}  // namespace

std::u32string decodeUtf8(std::string_view text) {
  std::u32string characters;
  characters.reserve(text.size());
  while (!text.empty()) characters += takeCharacter(text);
  return characters;
}

std::string encodeUtf8(std::u32string_view text) {
  std::string bytes;
  for (const char32_t c : text) {
    if (c < 0x80) {
      bytes += char(c);
      continue;
    }
    const int extraBytes = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;  // bytes after the first
    // The first byte has one leading 1 bit for each byte of the character. For U+00E9, extraBytes
    // is 1: 0xC0 | 3 gives C3, and the loop adds 0x80 | 0x29, which is A9.
    bytes += char((0xFF00 >> (extraBytes + 1) & 0xFF) | c >> 6 * extraBytes);
    for (int i = extraBytes - 1; i >= 0; --i) bytes += char(0x80 | (c >> 6 * i & 0x3F));
  }
  return bytes;
}

size_t characterCount(std::string_view text) {
  size_t count = 0;
  for (; !text.empty(); ++count) takeCharacter(text);
  return count;
}

std::string urlEncoded(std::string_view text) {
  std::string encoded;
  // Unsigned, since isalnum doesn't accept negative values and %02X would print them with too many
  // digits.
  for (const unsigned char c : text) {
    const bool isPlain =
        std::isalnum(c) || std::string_view("-._~").find(char(c)) != std::string_view::npos;
    encoded += isPlain ? std::string(1, char(c)) : textf("%%%02X", c);
  }
  return encoded;
}
