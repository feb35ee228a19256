// The engine's log: one line a call, printf-style. Errors are counted, so that a walk or a test
// fails on one it did not expect.
#pragma once

#include <functional>
#include <string>

enum class LogLevel { Info, Warn, Error };

void logInfo(const char* format, ...) __attribute__((format(printf, 1, 2)));
void logWarn(const char* format, ...) __attribute__((format(printf, 1, 2)));
void logError(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Where lines go; stderr unless somebody replaces it. An empty sink puts stderr back.
void setLogSink(std::function<void(LogLevel, const std::string& line)> sink);

// The error lines since the last call of takeErrors().
std::string takeErrors();
