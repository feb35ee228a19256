// Error handling. A programming error throws a ProgramError. The engine runs each callback of the
// program (timers, touches, events, received messages) in runAndReportErrors(), which catches and
// reports the exception. So one failed callback doesn't end the program.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "engine/core/Object.h"

// A mistake in the program, such as an unknown view. Don't throw it for bad input from a file, a
// player or a server.
class ProgramError : public std::logic_error {
 public:
  using std::logic_error::logic_error;
};

using ErrorHandler = std::function<void(const std::string& message)>;

// Sets the function that gets all reported errors. Without one they are logged.
void setErrorHandler(ErrorHandler handler);
void reportError(const std::string& message);

// Exists while the engine runs a callback of the program. A node that the callback removes is
// deleted only after the outermost callback has returned, so a screen can safely close itself.
class CallbackScope {
 public:
  CallbackScope() { ++depth_; }
  ~CallbackScope() {
    if (--depth_ == 0) releaseKeptObjects();
  }
  CallbackScope(const CallbackScope&) = delete;

  static void keepUntilReturn(Ref<const Object> object);

 private:
  static void releaseKeptObjects();

  static inline thread_local int depth_ = 0;
};

// Runs a callback, and reports its exception if it throws one. Returns whether it succeeded.
template <class Callback>
bool runAndReportErrors(Callback&& callback) {
  CallbackScope scope;
  try {
    callback();
    return true;
  } catch (const std::exception& error) {
    reportError(error.what());
  }
  return false;
}
