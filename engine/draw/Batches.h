// Batches of triangles that wait to be drawn. Content with the same texture, blend mode and clip is
// drawn in one call, even if other content comes in between, unless that overlaps.
#pragma once

#include "engine/draw/RenderTarget.h"

class Batches {
 public:
  void beginFrame(const PixelBox& screenArea);
  // Returns the batch for content that covers this part of the screen. The reference is valid until
  // the next call.
  Batch& findOrAdd(const RenderState& state, const Rect& pixelBounds);
  void sendTo(RenderTarget& target);
  void clear();

 private:
  static constexpr int kCellsPerSide = 64;  // of the screen
  struct PendingBatch : Batch {
    std::array<uint64_t, kCellsPerSide> coveredCells;  // rows from the top; one bit per cell
  };

  PixelBox screenArea_;
  std::vector<PendingBatch> batches_;
  size_t usedBatchCount_ = 0;  // the batches in use; the others keep their memory for later
};
