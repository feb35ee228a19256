// Seconds since it was asked last, those included that the device was away: what the server counts
// down runs on meanwhile.
//   scheduleUpdate([this, passed = Elapsed()](double) mutable { run(passed()); });
#pragma once

#include <utility>

#include "engine/core/Clock.h"

class Elapsed {
 public:
  double operator()() {
    const double now = steadySeconds();
    return now - std::exchange(before_, now);
  }

 private:
  double before_ = steadySeconds();
};
