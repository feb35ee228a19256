// A touch of one finger, and the response of a node to it.
#pragma once

#include <functional>

#include "engine/core/Geometry.h"

struct Touch {
  int id = 0;
  Vec2 point;          // the current position, in world points
  Vec2 startPoint;     // where it began
  Vec2 previousPoint;  // at the previous event

  Vec2 movementSinceStart() const { return point - startPoint; }
};

// The response to a new touch.
enum class TouchClaim {
  No,      // not interested: the nodes behind it are asked
  Yes,     // gets the touch until it ends; the nodes behind it aren't asked
  Shared,  // gets the touch, but the nodes behind it are asked, too
};

struct TouchListener {
  std::function<TouchClaim(const Touch&)> began;  // if there is none, the response is Yes
  std::function<void(const Touch&)> moved, ended, cancelled;
};
