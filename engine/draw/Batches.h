// What waits to go to the screen. Things of the same look go out together, also where others were
// drawn between them, as long as none of those lies in the way.
#pragma once

#include "engine/draw/RenderTarget.h"

class Batches {
 public:
  void begin(const PixelBox& area);  // of the screen
  // Where to add something that covers such a part of the screen. Good until the next call.
  Batch& join(const RenderState& look, const Rect& pixels);
  void sendTo(RenderTarget& screen);
  void clear();

 private:
  static constexpr int kCells = 64;  // across the screen, and down
  struct Waiting : Batch {
    std::array<uint64_t, kCells> covered;  // from the top, a bit for each cell of a row
  };

  PixelBox area_;
  std::vector<Waiting> waiting_;
  size_t count_ = 0;  // that wait; the others keep their memory for the next
};
