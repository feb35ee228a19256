// Small pictures share pages, as characters do: neighbours on the screen, each from a file of its
// own, then go out together. They join a page when they are first drawn, and again when vector art
// is needed finer. A page goes with the last of its pictures.
#pragma once

#include <optional>

#include "engine/draw/Texture.h"

// Rows of places on a square page, from the top.
struct Shelves {
  int side;
  int x = 0, y = 0, rowHeight = 0;

  std::optional<Vec2> room(int width, int height) {  // none: it is full
    if (x + width > side) x = 0, y += rowHeight, rowHeight = 0;
    if (y + height > side) return {};
    const Vec2 found{float(x), float(y)};
    x += width;
    rowHeight = std::max(rowHeight, height);
    return found;
  }
};

class Pages {
 public:
  // Where a region of the texture, in parts of it, lies on a page; null when it is too large for
  // one. Grey ones have a place of their own there, so a grey icon of a large sheet is only that.
  const Texture::Spot* find(Texture& texture, const Rect& region, float sharpness, bool grey);

 private:
  static constexpr int kSide = 1024, kLargest = 320;
  Texture::Spot add(const Pixels& pixels, int x, int y, int width, int height, bool grey);

  Ref<Texture> page_;  // that is being filled
  Shelves shelves_{kSide};
};
