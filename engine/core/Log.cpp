#include "engine/core/Log.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <utility>

#include "engine/core/LogFile.h"
#include "engine/core/Text.h"

namespace {
using Sink = std::function<void(LogLevel, const std::string&)>;

constexpr size_t kErrorsKept = 100'000;  // bytes; a limit, since takeErrors() may never be called

Sink sink;
std::string errors;

// Replaces control characters. Log lines contain texts from servers, and a terminal would execute
// their control sequences.
std::string harmless(std::string_view line) {
  std::u32string letters = decodeUtf8(line);
  const auto isCommand = [](char32_t letter) {
    return letter < ' ' ? letter != '\n' && letter != '\t' : letter >= 0x7f && letter < 0xa0;
  };
  std::ranges::replace_if(letters, isCommand, U'?');
  return encodeUtf8(letters);
}

void log(LogLevel level, const char* format, va_list arguments) {
  const std::string line = harmless(textv(format, arguments));
  if (level == LogLevel::Error && errors.size() < kErrorsKept) errors += line + "\n";
  static const char* const kMarks[] = {"", "warning: ", "ERROR: "};
  const std::string marked = kMarks[int(level)] + line;
  if (level != LogLevel::Info) writeLogFile(marked);
  if (sink)
    sink(level, line);
  else
    std::fprintf(stderr, "%s\n", marked.c_str());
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

std::string takeErrors() { return std::exchange(errors, {}); }
