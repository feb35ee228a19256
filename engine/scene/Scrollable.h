// A node that the mouse wheel scrolls, if it is the frontmost one under the pointer.
#pragma once

#include "engine/core/Geometry.h"

class Scrollable {
 public:
  virtual void scroll(Vec2 notches) = 0;  // of the wheel, to the right and up

 protected:
  ~Scrollable() = default;
};
