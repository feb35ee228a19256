// What the mouse wheel moves where it is the first thing under the pointer.
#pragma once

#include "engine/core/Geometry.h"

class Scrollable {
 public:
  virtual void scroll(Vec2 notches) = 0;  // to the right and up

 protected:
  ~Scrollable() = default;
};
