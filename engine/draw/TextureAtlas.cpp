#include "engine/draw/TextureAtlas.h"

#include <SDL2/SDL_surface.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Clock.h"

namespace {

constexpr int kMaxSidePixels = 320;  // larger pictures aren't added

}  // namespace

// Adds a border that repeats the picture's edge. So the edges look the same as those of a separate
// texture when they are scaled.
Texture::AtlasRegion TextureAtlas::add(const Pixels& pixels, int x, int y, int width, int height,
                                       bool isGrey) {
  const auto borderedPixels = makePixels(width + 2, height + 2);
  for (int row = 0; row < height + 2; ++row) {
    const uint32_t* from = rowOf(pixels, y + std::clamp(row - 1, 0, height - 1)) + x;
    uint32_t* to = rowOf(borderedPixels, row);
    for (int column = 0; column < width + 2; ++column) {
      const uint32_t pixel = from[std::clamp(column - 1, 0, width - 1)];
      to[column] = isGrey ? greyPixel(pixel) : pixel;
    }
  }
  const auto [page, left, top] = reserveSpace(borderedPixels->w, borderedPixels->h);
  page->write(borderedPixels, left, top);
  Texture::AtlasRegion atlasRegion;
  atlasRegion.page = page;
  atlasRegion.uvOffset = {float(left + 1) / kPageWidth, float(top + 1) / kPageHeight};
  return atlasRegion;
}

// Fills the newest page in rows, from the top. Usually only one old page is deleted at a time, so
// that no frame has to add many pictures again.
TextureAtlas::PagePosition TextureAtlas::reserveSpace(int width, int height) {
  if (freeX_ + width > kPageWidth) freeX_ = 0, freeY_ += rowHeight_, rowHeight_ = 0;
  if (pages_.empty() || freeY_ + height > kPageHeight) {
    const double now = steadySeconds();
    Ref<Texture> reusedPage;
    while (pages_.size() >= kMaxPages && now - pages_.front().createdAt > kMinPageSeconds) {
      reusedPage = make<Texture>(*pages_.front().texture);  // its memory, but not its regions
      pages_.pop_front();
    }
    pages_.push_back(
        {reusedPage ? reusedPage : make<Texture>(makePixels(kPageWidth, kPageHeight)), now});
    freeX_ = freeY_ = rowHeight_ = 0;
  }
  rowHeight_ = std::max(rowHeight_, height);
  ++addedPictureCount_;
  return {pages_.back().texture, std::exchange(freeX_, freeX_ + width), freeY_};
}

const Texture::AtlasRegion* TextureAtlas::findOrAddRegion(Texture& texture, const Rect& region,
                                                          bool isGrey) {
  const auto [width, height] = texture.sizeInPixels();
  if (texture.isAtlasPage()) return nullptr;
  const Rect wholeTexture{0, 0, 1, 1};
  const bool isSmall = width <= kMaxSidePixels && height <= kMaxSidePixels;
  if (!isSmall && !isGrey) return nullptr;
  const Rect& neededRegion = isSmall ? wholeTexture : region;

  auto& atlasRegions = texture.atlasRegions;
  for (const auto& atlasRegion : atlasRegions)
    if (atlasRegion.textureRegion == neededRegion && atlasRegion.isGrey == isGrey &&
        atlasRegion.page)
      return &atlasRegion;

  const int x = int(std::floor(neededRegion.x * width)),
            y = int(std::floor(neededRegion.y * height));
  const int right = std::min(int(std::ceil(neededRegion.right() * width)), int(width));
  // Here y goes down, so top() is the lower edge.
  const int bottom = std::min(int(std::ceil(neededRegion.top() * height)), int(height));
  if (right - x > kMaxSidePixels || bottom - y > kMaxSidePixels || right <= x || bottom <= y)
    return nullptr;
  auto atlasRegion = add(texture.pixels(), x, y, right - x, bottom - y, isGrey);
  atlasRegion.textureRegion = neededRegion;
  atlasRegion.isGrey = isGrey;
  // Converts coordinates of the texture to those of the page.
  atlasRegion.uvScale = {width / kPageWidth, height / kPageHeight};
  atlasRegion.uvOffset = atlasRegion.uvOffset - Vec2{float(x) / kPageWidth, float(y) / kPageHeight};
  std::erase_if(atlasRegions, [](const auto& entry) { return !entry.page; });
  atlasRegions.push_back(std::move(atlasRegion));
  return &atlasRegions.back();
}
