// Batches of triangles that wait to be drawn. Content with the same texture, blend mode and clip is
// drawn in one call, even if other content comes in between, unless that overlaps.
#pragma once

#include "engine/draw/RenderTarget.h"

class Batches {
 public:
  void begin(const PixelBox& area);  // of the screen
  // Returns the batch for content that covers this part of the screen. The reference is valid until
  // the next call.
  Batch& join(const RenderState& look, const Rect& pixels);
  void sendTo(RenderTarget& screen);
  void clear();

 private:
  static constexpr int kCells = 64;  // across the screen, and down
  struct Waiting : Batch {
    std::array<uint64_t, kCells> covered;  // rows of cells from the top; one bit per cell
  };

  PixelBox area_;
  std::vector<Waiting> waiting_;
  size_t count_ = 0;  // the batches in use; the others keep their memory for later
};
