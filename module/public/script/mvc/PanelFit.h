// How things of one size stand in a panel without scrolling: around its middle, in as few lines as
// there is room for, five as three and two, and smaller when all their lines would not fit. In a
// single line with room to spare they may be larger.
#pragma once

#include <cstddef>

#include "engine/core/Geometry.h"

class PanelFit {
 public:
  // A thing that is larger than the panel itself stands over its edges, as the layout has it.
  PanelFit(Size panel, Size thing, size_t count, float gap, float largest = 1);

  float scale = 1;
  Vec2 middleOf(size_t index) const;

 private:
  Size panel_, pitch_;
  size_t count_, lines_ = 1, columns_ = 1;
};
