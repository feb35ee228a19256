// Counts a number in a label up or down:
//   label.runAction(sequence(countTo(2, 0, win), call(done)));
#pragma once

#include <cstdint>

#include "engine/node/Action.h"

Ref<Interval> countTo(double seconds, int64_t from, int64_t to);  // runs on a Label
