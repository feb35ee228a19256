/*
 * Formats each message, cleans it and distributes it. The three public functions only differ in
 * the level that they pass to log(). Errors are also collected until takeErrors() fetches them,
 * and everything but plain information goes to the log file too.
 */
#include "engine/core/Log.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <utility>

#include "engine/core/LogFile.h"
#include "engine/core/Text.h"

namespace {
using Sink = std::function<void(LogLevel, const std::string&)>;

constexpr size_t kMaxErrorBytes = 100'000;  // takeErrors() may never be called

Sink sink;
std::string errorLines;

// Replaces control characters. Log lines contain texts from servers, and a terminal would execute
// their control sequences.
std::string withoutControlCharacters(std::string_view line) {
  // Works on characters, not bytes: the values 0x80 to 0x9f also occur as bytes inside valid UTF-8
  // letters.
  std::u32string characters = decodeUtf8(line);
  const auto isControl = [](char32_t character) {
    return character < ' ' ? character != '\n' && character != '\t'
                           : character >= 0x7f && character < 0xa0;
  };
  std::ranges::replace_if(characters, isControl, U'?');
  return encodeUtf8(characters);
}

void log(LogLevel level, const char* format, va_list arguments) {
  const std::string line = withoutControlCharacters(textv(format, arguments));
  // The size is checked before appending, so the last line may exceed the limit. Later errors
  // aren't collected until takeErrors() empties the text.
  if (level == LogLevel::Error && errorLines.size() < kMaxErrorBytes) errorLines += line + "\n";
  // Indexed by LogLevel, so the order must match the enum.
  static const char* const kPrefixes[] = {"", "warning: ", "ERROR: "};
  const std::string prefixedLine = kPrefixes[int(level)] + line;
  if (level != LogLevel::Info) appendToLogFile(prefixedLine);
  // A sink gets the level separately, hence the line without its prefix.
  if (sink)
    sink(level, line);
  else
    std::fprintf(stderr, "%s\n", prefixedLine.c_str());
}
}  // namespace

void logInfo(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  log(LogLevel::Info, format, arguments);
  va_end(arguments);
}

void logWarn(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  log(LogLevel::Warn, format, arguments);
  va_end(arguments);
}

void logError(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  log(LogLevel::Error, format, arguments);
  va_end(arguments);
}

void setLogSink(Sink newSink) { sink = std::move(newSink); }

std::string takeErrors() { return std::exchange(errorLines, {}); }
