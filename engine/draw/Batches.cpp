#include "engine/draw/Batches.h"

void Batches::begin(const PixelBox& area) {
  area_ = area;
  clear();
}

Batch& Batches::join(const RenderState& look, const Rect& pixels) {
  const auto cell = [](float place, int size) {
    return int(std::clamp(place / float(size) * kCells, 0.f, kCells - 1.f));
  };
  const int left = cell(pixels.x, area_.width), right = cell(pixels.right(), area_.width);
  const int top = cell(pixels.y, area_.height), foot = cell(pixels.top(), area_.height);
  const uint64_t columns = ~uint64_t{0} >> (kCells - 1 - (right - left)) << left;

  const auto covers = [&](const Waiting& waiting) {
    for (int row = top; row <= foot; ++row)
      if (waiting.covered[row] & columns) return true;
    return false;
  };
  // Takes the first batch that is possible. Then later content that covers this has more batches to
  // choose from.
  Waiting* joined = nullptr;
  for (size_t i = count_; i > 0; --i) {
    if (waiting_[i - 1] == look) joined = &waiting_[i - 1];
    if (covers(waiting_[i - 1])) break;
  }
  if (!joined) {
    if (count_ == waiting_.size()) waiting_.emplace_back();
    joined = &waiting_[count_++];
    static_cast<RenderState&>(*joined) = look;
    joined->covered = {};
  }
  for (int row = top; row <= foot; ++row) joined->covered[row] |= columns;
  return *joined;
}

void Batches::sendTo(RenderTarget& screen) {
  for (size_t i = 0; i < count_; ++i) screen.draw(waiting_[i]);
}

void Batches::clear() {
  for (size_t i = 0; i < count_; ++i) {
    waiting_[i].texture = nullptr;
    waiting_[i].vertices.clear();
    waiting_[i].indices.clear();
  }
  count_ = 0;
}
