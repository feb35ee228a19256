// The one way in which a number on screen climbs:
//   label.runAction(sequence(countTo(2, 0, win), call(done)));
#pragma once

#include <cstdint>

#include "engine/action/Action.h"

Ref<Interval> countTo(double seconds, int64_t from, int64_t to);  // on a Label
