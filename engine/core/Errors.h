// How trouble is told. A programming error throws; every border from the engine into the program
// (a tick, a touch, an event, a received message) runs its call guarded, reports, and goes on.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "engine/core/Object.h"

// A mistake of ours, not of a file, a player or a peer: a missing child, an unknown view.
class ProgramError : public std::logic_error {
 public:
  using std::logic_error::logic_error;
};

using ErrorHandler = std::function<void(const std::string& message)>;

// Replaces what happens to a reported error; without a handler it is logged as an error.
void setErrorHandler(ErrorHandler handler);
void reportError(const std::string& message);

// A call from the engine into the program, for as long as it runs. What the program takes out of
// the tree meanwhile lives until the outermost call has returned, so a screen may close itself and
// still finish what it was doing.
class Border {
 public:
  Border() { ++depth_; }
  ~Border() {
    if (--depth_ == 0) release();
  }
  Border(const Border&) = delete;

  static void keep(Ref<const Object> object);

 private:
  static void release();

  static inline thread_local int depth_ = 0;
};

// Runs a call at a border. Answers whether it came through without an error.
template <class Call>
bool guarded(Call&& call) {
  Border border;
  try {
    call();
    return true;
  } catch (const std::exception& error) {
    reportError(error.what());
  }
  return false;
}
