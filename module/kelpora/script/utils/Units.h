// Messages count time in milliseconds, and places in hundredths of a point.
#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

inline double secondsOf(const Value& milliseconds) { return milliseconds.toDouble() / 1000; }

// Its x and y, as the server sees them.
inline Vec2 pointOf(const auto& message) {
  return Vec2{float(message["x"].toDouble()), float(message["y"].toDouble())} / 100;
}
