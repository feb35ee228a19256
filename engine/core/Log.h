// Logging, with printf formats. Each call writes one line. Errors are also collected: a test or a
// walk fails if it didn't expect them.
#pragma once

#include <functional>
#include <string>

enum class LogLevel { Info, Warn, Error };

void logInfo(const char* format, ...) __attribute__((format(printf, 1, 2)));
void logWarn(const char* format, ...) __attribute__((format(printf, 1, 2)));
void logError(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Sends the lines to a function instead of stderr. An empty one restores stderr.
void setLogSink(std::function<void(LogLevel, const std::string& line)> sink);

// The error lines since the last call of takeErrors().
std::string takeErrors();
