// Characters and small pictures share pages: neighbours on the screen, each from a file of its own,
// then go out together. Pictures join a page when they are first drawn, and again when vector art
// is needed finer. The oldest page makes room for a new one, and what is still shown of it joins
// that.
#pragma once

#include "engine/draw/Texture.h"

struct PagePlace {
  Ref<Texture> page;
  int x, y;
};
constexpr int kPageSide = 2048;
constexpr size_t kPages = 3;
constexpr double kPageSeconds = 10;  // that each stays: a large screen gets more, if it needs them
PagePlace findPlace(int width, int height);  // for so many pixels, at most a page
void dropPages();                            // with the renderer, which has the only copies

// Where a region of the texture, in parts of it, lies on a page; null when it is too large for one.
// Grey ones have a place of their own there, so a grey icon of a large sheet is only that.
const Texture::Spot* findSpot(Texture& texture, const Rect& region, float sharpness, bool grey);
