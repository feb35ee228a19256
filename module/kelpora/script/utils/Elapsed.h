// Returns the seconds since its last call, including the time when the program was in the
// background. Use it for countdowns of the server, which continue during that time.
//   scheduleUpdate([this, elapsed = Elapsed()](double) mutable { run(elapsed()); });
#pragma once

#include <utility>

#include "engine/core/Clock.h"

class Elapsed {
 public:
  double operator()() {
    const double now = steadySeconds();
    return now - std::exchange(previousCallAt_, now);
  }

 private:
  double previousCallAt_ = steadySeconds();
};
