// Converts the units of messages: times are in milliseconds, positions in hundredths of a point.
#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

inline double secondsFromMillis(const Value& milliseconds) {
  return milliseconds.toDouble() / 1000;
}

// The x and y of a message, in the server's coordinates: see FieldView::flipForOwnSeat().
inline Vec2 serverPointOf(const auto& message) {
  return Vec2{float(message["x"].toDouble()), float(message["y"].toDouble())} / 100;
}
