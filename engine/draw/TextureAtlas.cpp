#include "engine/draw/TextureAtlas.h"

#include <SDL2/SDL_surface.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Clock.h"

namespace {

constexpr int kLargest = 320;  // pixels per side; larger pictures aren't added

}  // namespace

// Adds a border that repeats the picture's edge. So the edges look the same as those of a separate
// texture when they are scaled.
Texture::AtlasRegion TextureAtlas::add(const Pixels& pixels, int x, int y, int width, int height,
                                       bool grey) {
  const auto part = makePixels(width + 2, height + 2);
  for (int row = 0; row < height + 2; ++row) {
    const uint32_t* from = rowOf(pixels, y + std::clamp(row - 1, 0, height - 1)) + x;
    uint32_t* to = rowOf(part, row);
    for (int column = 0; column < width + 2; ++column) {
      const uint32_t pixel = from[std::clamp(column - 1, 0, width - 1)];
      to[column] = grey ? greyPixel(pixel) : pixel;
    }
  }
  const auto [page, left, top] = reserveSpace(part->w, part->h);
  page->put(part, left, top);
  Texture::AtlasRegion spot;
  spot.page = page;
  spot.shift = {float(left + 1) / kWidth, float(top + 1) / kHeight};
  return spot;
}

// Fills the newest page in rows, from the top. Usually only one old page is deleted at a time, so
// that no frame has to add many pictures again.
TextureAtlas::Place TextureAtlas::reserveSpace(int width, int height) {
  if (x_ + width > kWidth) x_ = 0, y_ += rowHeight_, rowHeight_ = 0;
  if (pages_.empty() || y_ + height > kHeight) {
    const double now = steadySeconds();
    Ref<Texture> page;
    while (pages_.size() >= kMost && now - pages_.front().since > kSeconds) {
      page = make<Texture>(*pages_.front().texture);  // reuses its memory, but not its regions
      pages_.pop_front();
    }
    pages_.push_back({page ? page : make<Texture>(makePixels(kWidth, kHeight)), now});
    x_ = y_ = rowHeight_ = 0;
  }
  rowHeight_ = std::max(rowHeight_, height);
  ++taken_;
  return {pages_.back().texture, std::exchange(x_, x_ + width), y_};
}

const Texture::AtlasRegion* TextureAtlas::findOrAddRegion(Texture& texture, const Rect& region,
                                                          bool grey) {
  const auto [width, height] = texture.extent();
  if (texture.isPage()) return nullptr;
  const Rect whole{0, 0, 1, 1};
  const bool small = width <= kLargest && height <= kLargest;
  if (!small && !grey) return nullptr;
  const Rect& wanted = small ? whole : region;

  auto& spots = texture.atlasRegions;
  for (const auto& spot : spots)
    if (spot.region == wanted && spot.grey == grey && spot.page) return &spot;

  const int x = int(std::floor(wanted.x * width)), y = int(std::floor(wanted.y * height));
  const int right = std::min(int(std::ceil(wanted.right() * width)), int(width));
  const int foot = std::min(int(std::ceil(wanted.top() * height)), int(height));
  if (right - x > kLargest || foot - y > kLargest || right <= x || foot <= y) return nullptr;
  auto spot = add(texture.pixels(), x, y, right - x, foot - y, grey);
  spot.region = wanted;
  spot.grey = grey;
  // Converts coordinates of the texture to those of the page.
  spot.scale = {width / kWidth, height / kHeight};
  spot.shift = spot.shift - Vec2{float(x) / kWidth, float(y) / kHeight};
  std::erase_if(spots, [](const auto& old) { return !old.page; });
  spots.push_back(std::move(spot));
  return &spots.back();
}
