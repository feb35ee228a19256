/*
 * Collects triangles in an ordered list of batches and sends them to the target in that order.
 * findOrAdd() picks a batch with the same state, using a coarse grid of covered cells to keep
 * overlapping content in its order. sendTo() leaves the batches filled, so clear() must follow
 * before new content is collected.
 */
#include "engine/draw/Batches.h"

void Batches::beginFrame(const PixelBox& screenArea) {
  screenArea_ = screenArea;
  clear();
}

Batch& Batches::findOrAdd(const RenderState& state, const Rect& pixelBounds) {
  const auto cellIndex = [](float position, int size) {
    // Positions beyond the screen count as its border cells. With a width of 1280, x = 640 gives
    // cell 32.
    return int(std::clamp(position / float(size) * kCellsPerSide, 0.f, kCellsPerSide - 1.f));
  };
  const int left = cellIndex(pixelBounds.x, screenArea_.width),
            right = cellIndex(pixelBounds.right(), screenArea_.width);
  // Pixels are counted from the top, so Rect::top() is the lower edge.
  const int top = cellIndex(pixelBounds.y, screenArea_.height),
            bottom = cellIndex(pixelBounds.top(), screenArea_.height);
  // One bit for each column from left to right: for 2 to 4, the shift by 61 leaves 0b111, which
  // moves up to 0b11100.
  const uint64_t columnBits = ~uint64_t{0} >> (kCellsPerSide - 1 - (right - left)) << left;

  const auto overlaps = [&](const PendingBatch& pendingBatch) {
    for (int row = top; row <= bottom; ++row)
      if (pendingBatch.coveredCells[row] & columnBits) return true;
    return false;
  };
  // Takes the first batch that is possible. Then later content that covers this has more batches to
  // choose from.
  PendingBatch* batch = nullptr;
  // Goes from the newest batch to the oldest and stops at the first overlap, since content in an
  // earlier batch would be drawn below it. The state is compared first because the overlapping
  // batch itself can still be joined: its new triangles come last.
  for (size_t i = usedBatchCount_; i > 0; --i) {
    if (batches_[i - 1] == state) batch = &batches_[i - 1];
    if (overlaps(batches_[i - 1])) break;
  }
  if (!batch) {
    if (usedBatchCount_ == batches_.size()) batches_.emplace_back();
    batch = &batches_[usedBatchCount_++];
    static_cast<RenderState&>(*batch) = state;
    // clear() leaves the old cells in a reused batch, so they are reset here.
    batch->coveredCells = {};
  }
  for (int row = top; row <= bottom; ++row) batch->coveredCells[row] |= columnBits;
  return *batch;
}

void Batches::sendTo(RenderTarget& target) {
  for (size_t i = 0; i < usedBatchCount_; ++i) target.draw(batches_[i]);
}

void Batches::clear() {
  for (size_t i = 0; i < usedBatchCount_; ++i) {
    batches_[i].texture = nullptr;
    batches_[i].vertices.clear();
    batches_[i].indices.clear();
  }
  usedBatchCount_ = 0;
}
