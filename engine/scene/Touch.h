// One finger, and what a node answers when it is asked about it.
#pragma once

#include <functional>

#include "engine/core/Geometry.h"

struct Touch {
  int id = 0;
  Vec2 point;     // where the finger is, in world points
  Vec2 start;     // where it went down
  Vec2 previous;  // where it was at the last event

  Vec2 moved() const { return point - start; }
};

// The answer to a touch that begins.
enum class TouchClaim {
  No,      // not mine: ask what lies beneath
  Yes,     // mine until it ends; nothing beneath hears of it
  Shared,  // I follow it, and what lies beneath is asked as well
};

struct TouchListener {
  std::function<TouchClaim(const Touch&)> began;  // without one, the answer is Yes
  std::function<void(const Touch&)> moved, ended, cancelled;
};
