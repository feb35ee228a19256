#include "engine/draw/Texture.h"

#include <SDL2/SDL_render.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/draw/Svg.h"

namespace {

constexpr float kLargestSide = 2048;  // of a rasterized vector image, in pixels
constexpr float kCoarsest = 0.5f;     // a growing image isn't rasterized at every small size
constexpr float kVisibly = 1.01f;     // smaller differences in resolution aren't visible

// Limits for the renderer's copies. The lobby and a room fit in, so that returning to one needs no
// rasterizing. Copies that were drawn in the last kMoment seconds are kept in any case.
constexpr double kMostPixels = 40e6, kMoment = 120;  // s

bool same(const std::weak_ptr<SDL_Renderer>& one, const std::shared_ptr<SDL_Renderer>& other) {
  return !one.owner_before(other) && !other.owner_before(one);
}

std::shared_ptr<SDL_Texture> upload(const std::shared_ptr<SDL_Renderer>& renderer,
                                    SDL_Surface& pixels, int rows) {
  // If the renderer has been deleted, its textures have been, too.
  auto release = [alive = std::weak_ptr(renderer)](SDL_Texture* texture) {
    if (texture && !alive.expired()) SDL_DestroyTexture(texture);
  };
  std::shared_ptr<SDL_Texture> texture(
      SDL_CreateTexture(renderer.get(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC,
                        pixels.w, pixels.h),
      release);
  if (!texture) {
    logError("can't create a texture of %d x %d pixels: %s", pixels.w, pixels.h, SDL_GetError());
    return texture;
  }
  const SDL_Rect box{0, 0, pixels.w, rows};
  SDL_UpdateTexture(texture.get(), &box, pixels.pixels, pixels.pitch);
  SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
  return texture;
}

Pixels withoutColour(const SDL_Surface& pixels) {
  auto grey = makePixels(pixels.w, pixels.h);
  auto* from = static_cast<const uint32_t*>(pixels.pixels);
  auto* to = static_cast<uint32_t*>(grey->pixels);
  std::transform(from, from + pixels.w * pixels.h, to, greyPixel);
  return grey;
}

}  // namespace

// calloc() needs no time and no memory for those parts of a large page that stay empty.
Pixels makePixels(int width, int height) {
  void* clear = std::calloc(size_t(height), size_t(width) * 4);
  return {SDL_CreateRGBSurfaceWithFormatFrom(clear, width, height, 32, width * 4,
                                             SDL_PIXELFORMAT_ARGB8888),
          [clear](SDL_Surface* surface) {
            SDL_FreeSurface(surface);
            std::free(clear);
          }};
}

uint32_t* rowOf(const Pixels& pixels, int y) {
  return reinterpret_cast<uint32_t*>(static_cast<uint8_t*>(pixels->pixels) + y * pixels->pitch);
}

uint32_t greyPixel(uint32_t pixel) {
  const Color color{uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)};
  return (pixel & 0xff000000) | color.luminance() * 0x010101u;
}

Texture::Texture(Pixels pixels, std::function<Pixels()> again)
    : pixels_(std::move(pixels)),
      again_(std::move(again)),
      size_{float(pixels_->w), float(pixels_->h)},
      extent_(size_) {}

Texture::Texture(std::string svg, Size size) : svg_(std::move(svg)), size_(size) {}

const Pixels& Texture::pixels() const {
  if (!pixels_ && !extent_.empty()) pixels_ = again_ ? again_() : paintSvg(svg_, size_, fineness_);
  return pixels_;
}

Texture& Texture::greyOrSelf(bool grey) {
  if (!grey || page_) return *this;
  if (!grey_) grey_ = make<Texture>(withoutColour(*pixels()));
  return *grey_;
}

SDL_Texture* Texture::on(const std::shared_ptr<SDL_Renderer>& renderer) {
  drawn_ = steadySeconds();
  if (!copy_ || !same(renderer_, renderer)) {
    copy_ = upload(renderer, *pixels(), page_ ? filled_ : pixels()->h);
    renderer_ = renderer;
    const bool comesAgain = again_ || isVector();
    if (copy_ && (comesAgain || page_)) pixels_ = nullptr;
    if (copy_ && comesAgain) makeRoom();
  }
  return copy_.get();
}

// Called for a new copy: deletes those copies that haven't been drawn for the longest time.
void Texture::makeRoom() {
  static std::vector<Weak<Texture>> copied;
  const auto area = [](const Texture& texture) {
    return double(texture.extent_.width) * texture.extent_.height;
  };
  std::erase_if(copied, [this](auto& one) { return !one || !one->copy_ || one.get() == this; });
  copied.emplace_back(this);
  std::ranges::sort(copied, {}, [](auto& one) { return one->drawn_; });
  double pixels = 0;
  for (const auto& one : copied) pixels += area(*one.get());
  for (const auto& one : copied) {
    if (pixels <= kMostPixels || one->drawn_ > drawn_ - kMoment) return;
    pixels -= area(*one.get());
    one->copy_ = nullptr;
  }
}

// Only needed if the image is displayed larger than ever before. Then it gets some reserve.
float Texture::finenessFor(float sharpness) const {
  if (!isVector()) return 0;
  const float painted = isPainted() ? fineness_ : 0;
  sharpness = std::max(kCoarsest, sharpness);
  if (sharpness <= painted) return 0;
  const float most = std::max(1.f, kLargestSide / std::max(size_.width, size_.height));
  const float wanted = std::min(most, std::exp2(std::ceil(std::log2(sharpness) * 2 - 0.01f) / 2));
  return wanted > painted * kVisibly ? wanted : 0;
}

// Most growing images disappear before they could be rasterized again. So this waits a moment.
bool Texture::isEnlargedForLong() {
  constexpr double kSwells = 0.8, kPause = 0.2;  // s
  const double now = steadySeconds();
  if (now - largerLast_ > kPause) largerSince_ = now;
  largerLast_ = now;
  return now - largerSince_ > kSwells;
}

void Texture::setPainted(Pixels pixels, float fineness) {
  fineness_ = fineness;
  pixels_ = std::move(pixels);
  extent_ = {float(pixels_->w), float(pixels_->h)};
  grey_ = nullptr;
  copy_ = nullptr;
  atlasRegions.clear();
}

void Texture::put(const Pixels& part, int x, int y) {
  page_ = true;
  filled_ = std::max(filled_, y + part->h);
  const SDL_Rect box{x, y, part->w, part->h};
  if (!pixels_) {
    SDL_UpdateTexture(copy_.get(), &box, part->pixels, part->pitch);
    return;
  }
  auto* first = static_cast<uint8_t*>(pixels_->pixels) + y * pixels_->pitch + x * 4;
  SDL_ConvertPixels(box.w, box.h, SDL_PIXELFORMAT_ARGB8888, part->pixels, part->pitch,
                    SDL_PIXELFORMAT_ARGB8888, first, pixels_->pitch);
}
