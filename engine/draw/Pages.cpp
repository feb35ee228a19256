/*
 * Copies small pictures, and grey parts of larger ones, to a shared page texture and tells where
 * they lie there. find() answers from the texture's own list of spots and calls add() only for a
 * part that isn't in it yet. add() takes room from the shelves of the current page, or starts a
 * new page when they have none left.
 */
#include "engine/draw/Pages.h"

#include <SDL2/SDL_surface.h>

#include <cmath>

namespace {

uint32_t* line(const Pixels& pixels, int y) {
  return reinterpret_cast<uint32_t*>(static_cast<uint8_t*>(pixels->pixels) + y * pixels->pitch);
}

}  // namespace

const Texture::Spot* Pages::find(Texture& texture, const Rect& region, float sharpness, bool grey) {
  const Pixels& pixels = texture.look(sharpness, false).pixels();
  if (texture.isPage()) return nullptr;
  const Rect whole{0, 0, 1, 1};
  // A small picture goes in whole, so one copy serves whichever region is asked for.
  const bool small = pixels->w <= kLargest && pixels->h <= kLargest;
  if (!small && !grey) return nullptr;
  const Rect& wanted = small ? whole : region;

  auto& spots = texture.spots;
  for (const auto& spot : spots)
    if (spot.region == wanted && spot.grey == grey) return &spot;

  // Rounds outwards, so pixels that are only partly covered come along: 25.5 to 30.1 gives columns
  // 25 to 30.
  const auto width = float(pixels->w), height = float(pixels->h);
  const int x = int(std::floor(wanted.x * width)), y = int(std::floor(wanted.y * height));
  const int right = std::min(int(std::ceil(wanted.right() * width)), pixels->w);
  const int foot = std::min(int(std::ceil(wanted.top() * height)), pixels->h);
  if (right - x > kLargest || foot - y > kLargest || right <= x || foot <= y) return nullptr;
  auto spot = add(pixels, x, y, right - x, foot - y, grey);
  spot.region = wanted;
  spot.grey = grey;
  // The texture's parts to the page's.
  spot.scale = {width / kSide, height / kSide};
  // add() gives the place of the copy's first pixel, but the shift counts from the texture's
  // corner. With x 100 and left 10, the texture's pixel 100 lands on the page's pixel 11.
  spot.shift = spot.shift - Vec2{float(x) / kSide, float(y) / kSide};
  spots.push_back(std::move(spot));
  return &spots.back();
}

// With a rim of its own edge, so that scaling finds there what it finds at the end of a texture.
Texture::Spot Pages::add(const Pixels& pixels, int x, int y, int width, int height, bool grey) {
  auto place = shelves_.room(width + 2, height + 2);
  if (!page_ || !place) {
    page_ = make<Texture>(makePixels(kSide, kSide));
    shelves_ = {kSide};
    // Asked again, because an earlier place would belong to the old shelves.
    place = shelves_.room(width + 2, height + 2);
  }
  const int left = int(place->x), top = int(place->y);
  for (int row = 0; row < height + 2; ++row) {
    // The clamp repeats the outer rows for the rim: a height of 3 reads rows 0, 0, 1, 2, 2.
    const uint32_t* from = line(pixels, y + std::clamp(row - 1, 0, height - 1)) + x;
    uint32_t* to = line(page_->pixels(), top + row) + left;
    for (int column = 0; column < width + 2; ++column) {
      const uint32_t pixel = from[std::clamp(column - 1, 0, width - 1)];
      to[column] = grey ? greyPixel(pixel) : pixel;
    }
  }
  page_->changed(left, top, width + 2, height + 2);
  Texture::Spot spot;
  spot.page = page_;
  spot.shift = {float(left + 1) / kSide, float(top + 1) / kSide};
  return spot;
}
