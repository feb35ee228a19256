#include "engine/draw/Texture.h"

#include <SDL2/SDL_render.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/draw/Svg.h"

namespace {

constexpr float kMaxSidePixels = 2048;      // of a rasterized vector image
constexpr float kMinResolution = 0.5f;      // a growing image isn't rasterized at every small size
constexpr float kMinVisibleFactor = 1.01f;  // smaller differences in resolution aren't visible

// Limits for the renderer's copies. The lobby and a room fit in, so that returning to one needs no
// rasterizing. Copies that were drawn in the last kMinKeepSeconds seconds are kept in any case.
constexpr double kMaxCopiedPixels = 40e6, kMinKeepSeconds = 120;

bool isSameRenderer(const std::weak_ptr<SDL_Renderer>& first,
                    const std::shared_ptr<SDL_Renderer>& second) {
  return !first.owner_before(second) && !second.owner_before(first);
}

std::shared_ptr<SDL_Texture> upload(const std::shared_ptr<SDL_Renderer>& renderer,
                                    SDL_Surface& pixels, int rowCount) {
  // If the renderer has been deleted, its textures have been, too.
  auto release = [weakRenderer = std::weak_ptr(renderer)](SDL_Texture* texture) {
    if (texture && !weakRenderer.expired()) SDL_DestroyTexture(texture);
  };
  std::shared_ptr<SDL_Texture> texture(
      SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                        pixels.w, pixels.h),
      release);
  if (!texture) {
    logError("can't create a texture of %d x %d pixels: %s", pixels.w, pixels.h, SDL_GetError());
    return texture;
  }
  const SDL_Rect box{0, 0, pixels.w, rowCount};
  SDL_UpdateTexture(texture.get(), &box, pixels.pixels, pixels.pitch);
  SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
  return texture;
}

Pixels withoutColour(const SDL_Surface& pixels) {
  auto greyPixels = makePixels(pixels.w, pixels.h);
  auto* from = static_cast<const uint32_t*>(pixels.pixels);
  auto* to = static_cast<uint32_t*>(greyPixels->pixels);
  std::transform(from, from + pixels.w * pixels.h, to, greyPixel);
  return greyPixels;
}

}  // namespace

// calloc() needs no time and no memory for those parts of a large page that stay empty.
Pixels makePixels(int width, int height) {
  void* memory = std::calloc(size_t(height), size_t(width) * 4);
  return {SDL_CreateRGBSurfaceWithFormatFrom(memory, width, height, 32, width * 4,
                                             SDL_PIXELFORMAT_ARGB8888),
          [memory](SDL_Surface* surface) {
            SDL_FreeSurface(surface);
            std::free(memory);
          }};
}

uint32_t* rowOf(const Pixels& pixels, int y) {
  return reinterpret_cast<uint32_t*>(static_cast<uint8_t*>(pixels->pixels) + y * pixels->pitch);
}

uint32_t greyPixel(uint32_t pixel) {
  const Color color{uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)};
  return (pixel & 0xff000000) | color.luminance() * 0x010101u;
}

Texture::Texture(Pixels pixels, std::function<Pixels()> reload)
    : pixels_(std::move(pixels)),
      reload_(std::move(reload)),
      size_{float(pixels_->w), float(pixels_->h)},
      sizeInPixels_(size_) {}

Texture::Texture(std::string svg, Size size) : svg_(std::move(svg)), size_(size) {}

const Pixels& Texture::pixels() const {
  if (!pixels_ && !sizeInPixels_.empty())
    pixels_ = reload_ ? reload_() : rasterizeSvg(svg_, size_, resolution_);
  return pixels_;
}

Texture& Texture::selfOrGreyCopy(bool isGrey) {
  if (!isGrey || isAtlasPage_) return *this;
  if (!greyCopy_) greyCopy_ = make<Texture>(withoutColour(*pixels()));
  return *greyCopy_;
}

SDL_Texture* Texture::rendererCopy(const std::shared_ptr<SDL_Renderer>& renderer) {
  lastDrawnAt_ = steadySeconds();
  if (!rendererCopy_ || !isSameRenderer(renderer_, renderer)) {
    rendererCopy_ = upload(renderer, *pixels(), isAtlasPage_ ? filledRowCount_ : pixels()->h);
    renderer_ = renderer;
    const bool isReloadable = reload_ || isVector();
    if (rendererCopy_ && (isReloadable || isAtlasPage_)) pixels_ = nullptr;
    if (rendererCopy_ && isReloadable) deleteOldRendererCopies();
  }
  return rendererCopy_.get();
}

// Called for a new copy: deletes those copies that haven't been drawn for the longest time.
void Texture::deleteOldRendererCopies() {
  static std::vector<Weak<Texture>> copiedTextures;
  const auto pixelCount = [](const Texture& texture) {
    return double(texture.sizeInPixels_.width) * texture.sizeInPixels_.height;
  };
  std::erase_if(copiedTextures, [this](auto& texture) {
    return !texture || !texture->rendererCopy_ || texture.get() == this;
  });
  copiedTextures.emplace_back(this);
  std::ranges::sort(copiedTextures, {}, [](auto& texture) { return texture->lastDrawnAt_; });
  double copiedPixelCount = 0;
  for (const auto& texture : copiedTextures) copiedPixelCount += pixelCount(*texture.get());
  for (const auto& texture : copiedTextures) {
    if (copiedPixelCount <= kMaxCopiedPixels ||
        texture->lastDrawnAt_ > lastDrawnAt_ - kMinKeepSeconds)
      return;
    copiedPixelCount -= pixelCount(*texture.get());
    texture->rendererCopy_ = nullptr;
  }
}

// Only needed if the image is displayed larger than ever before. Then it gets some reserve.
float Texture::higherResolutionIfNeeded(float displayedResolution) const {
  if (!isVector()) return 0;
  const float currentResolution = isRasterized() ? resolution_ : 0;
  displayedResolution = std::max(kMinResolution, displayedResolution);
  if (displayedResolution <= currentResolution) return 0;
  const float maxResolution = std::max(1.f, kMaxSidePixels / std::max(size_.width, size_.height));
  const float roundedResolution =
      std::min(maxResolution, std::exp2(std::ceil(std::log2(displayedResolution) * 2 - 0.01f) / 2));
  return roundedResolution > currentResolution * kMinVisibleFactor ? roundedResolution : 0;
}

// Most growing images disappear before they could be rasterized again. So this waits a moment.
bool Texture::trackEnlargement() {
  constexpr double kMinEnlargedSeconds = 0.8, kMaxPauseSeconds = 0.2;
  const double now = steadySeconds();
  if (now - lastEnlargedAt_ > kMaxPauseSeconds) enlargedSince_ = now;
  lastEnlargedAt_ = now;
  return now - enlargedSince_ > kMinEnlargedSeconds;
}

void Texture::setRasterizedPixels(Pixels pixels, float resolution) {
  resolution_ = resolution;
  pixels_ = std::move(pixels);
  sizeInPixels_ = {float(pixels_->w), float(pixels_->h)};
  greyCopy_ = nullptr;
  rendererCopy_ = nullptr;
  atlasRegions.clear();
}

void Texture::write(const Pixels& newPixels, int x, int y) {
  isAtlasPage_ = true;
  filledRowCount_ = std::max(filledRowCount_, y + newPixels->h);
  const SDL_Rect box{x, y, newPixels->w, newPixels->h};
  if (!pixels_) {
    SDL_UpdateTexture(rendererCopy_.get(), &box, newPixels->pixels, newPixels->pitch);
    return;
  }
  auto* target = static_cast<uint8_t*>(pixels_->pixels) + y * pixels_->pitch + x * 4;
  SDL_ConvertPixels(box.w, box.h, SDL_PIXELFORMAT_ARGB8888, newPixels->pixels, newPixels->pitch,
                    SDL_PIXELFORMAT_ARGB8888, target, pixels_->pitch);
}
