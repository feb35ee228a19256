#include "engine/draw/Batches.h"

void Batches::begin(const PixelBox& area) {
  area_ = area;
  clear();
}

Batch& Batches::join(const RenderState& state, const Rect& pixels) {
  const auto cell = [](float position, int size) {
    return int(std::clamp(position / float(size) * kCellsPerSide, 0.f, kCellsPerSide - 1.f));
  };
  const int left = cell(pixels.x, area_.width), right = cell(pixels.right(), area_.width);
  const int top = cell(pixels.y, area_.height), bottom = cell(pixels.top(), area_.height);
  const uint64_t columns = ~uint64_t{0} >> (kCellsPerSide - 1 - (right - left)) << left;

  const auto overlaps = [&](const PendingBatch& pending) {
    for (int row = top; row <= bottom; ++row)
      if (pending.coveredCells[row] & columns) return true;
    return false;
  };
  // Takes the first batch that is possible. Then later content that covers this has more batches to
  // choose from.
  PendingBatch* batch = nullptr;
  for (size_t i = usedCount_; i > 0; --i) {
    if (pending_[i - 1] == state) batch = &pending_[i - 1];
    if (overlaps(pending_[i - 1])) break;
  }
  if (!batch) {
    if (usedCount_ == pending_.size()) pending_.emplace_back();
    batch = &pending_[usedCount_++];
    static_cast<RenderState&>(*batch) = state;
    batch->coveredCells = {};
  }
  for (int row = top; row <= bottom; ++row) batch->coveredCells[row] |= columns;
  return *batch;
}

void Batches::sendTo(RenderTarget& target) {
  for (size_t i = 0; i < usedCount_; ++i) target.draw(pending_[i]);
}

void Batches::clear() {
  for (size_t i = 0; i < usedCount_; ++i) {
    pending_[i].texture = nullptr;
    pending_[i].vertices.clear();
    pending_[i].indices.clear();
  }
  usedCount_ = 0;
}
