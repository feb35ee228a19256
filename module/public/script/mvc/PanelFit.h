// Arranges items of the same size in a panel without scrolling. They are centred, in as few lines
// as possible; five items are arranged as three and two. If they don't fit, they get smaller. In a
// single line they may also get larger, up to `maxScale`.
#pragma once

#include <cstddef>

#include "engine/core/Geometry.h"

class PanelFit {
 public:
  // An item that is larger than the panel isn't scaled to fit: the layout is meant that way.
  PanelFit(Size panelSize, Size itemSize, size_t itemCount, float gap, float maxScale = 1);

  float scale = 1;
  Vec2 middleOf(size_t index) const;  // of an item, from the panel's lower left corner

 private:
  Size panelSize_, cellSize_;
  size_t itemCount_, lineCount_ = 1, columnCount_ = 1;
};
