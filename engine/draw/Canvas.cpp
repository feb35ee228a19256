#include "engine/draw/Canvas.h"

#include <SDL2/SDL_image.h>

#include <cmath>

#include "engine/core/Log.h"
#include "engine/draw/Picture.h"
#include "engine/draw/RasterizeAhead.h"
#include "engine/draw/TextureAtlas.h"

namespace {

// Off screen everything is drawn larger and scaled down in the end, which gives smooth edges.
constexpr int kSupersampling = 2;

Pixels scaledDown(const SDL_Surface& large) {
  auto small = makePixels(large.w / kSupersampling, large.h / kSupersampling);
  auto* to = static_cast<uint32_t*>(small->pixels);
  // Adds two colour channels at a time. Each has enough bits for the sum of four pixels.
  const auto odd = [](uint32_t pixel) { return pixel >> 8 & 0xff00ff; };
  const auto even = [](uint32_t pixel) { return pixel & 0xff00ff; };
  for (int y = 0, width = small->w, height = small->h; y < height; ++y) {
    auto* from = static_cast<const uint32_t*>(large.pixels) + y * 2 * large.w;
    for (int x = 0; x < width; ++x, from += 2) {
      const uint32_t a = from[0], b = from[1], c = from[large.w], d = from[large.w + 1];
      *to++ = ((odd(a) + odd(b) + odd(c) + odd(d) + 0x20002) >> 2 & 0xff00ff) << 8 |
              ((even(a) + even(b) + even(c) + even(d) + 0x20002) >> 2 & 0xff00ff);
    }
  }
  return small;
}

// False if there is nothing to draw: the size is 0, negative or not a number.
bool hasArea(const Rect& box) { return box.width > 0 && box.height > 0; }

Rect visiblePart(const PixelBox& clip, const Rect& pixelBounds) {
  const Rect visible = pixelBounds.intersected(
      {float(clip.x), float(clip.y), float(clip.width), float(clip.height)});
  return hasArea(visible) ? visible : Rect{};
}

}  // namespace

Canvas::Canvas(SDL_Window* window, Size frameSize) : isSupersampled_(!window) {
  if (window) screen_ = RenderTarget::ofWindow(window);
  resize(frameSize);
}

Canvas::~Canvas() = default;

void Canvas::resize(Size frameSize) {
  frameSize_ = frameSize;
  if (isSupersampled_) screen_ = nullptr;  // a window's render target has the size of the window
}

// --- Frames ---

void Canvas::drawFrame(Affine designToFrame, Color background,
                       const std::function<void()>& content) {
  for (remainingRedraws_ = kMaxRedraws;; --remainingRedraws_) {
    atlasReservations_ = textureAtlas().reservationCount();
    beginFrame(designToFrame, background);
    content();
    flush();
    if (!needsRedraw()) return;
    std::exchange(missingImages_, {}).rasterizeNow();
  }
}

// Whether content must be drawn again: vector images were missing, or the texture atlas got new
// pictures. Changing an atlas page while a graphics card draws from it is slow.
bool Canvas::needsRedraw() const {
  return remainingRedraws_ > 0 &&
         (!missingImages_.empty() || atlasReservations_ != textureAtlas().reservationCount());
}

void Canvas::beginFrame(Affine designToFrame, Color background) {
  if (!screen_)  // created late, since frames off screen are seldom drawn
    screen_ = RenderTarget::inMemory(int(frameSize_.width) * kSupersampling,
                                     int(frameSize_.height) * kSupersampling);
  const float scale = isSupersampled_ ? kSupersampling : 1;
  toPixels_ = Affine{scale, 0, 0, scale} * designToFrame;
  clips_ = {screen_->area()};
  state = {};
  batches_.begin(clips_[0]);
  screen_->begin(background);
}

Pixels Canvas::screenshot() {
  auto pixels = screen_->read(clips_[0]);
  return isSupersampled_ ? scaledDown(*pixels) : pixels;
}

bool Canvas::savePng(const char* path) {
  Pixels opaque(SDL_ConvertSurfaceFormat(screenshot().get(), SDL_PIXELFORMAT_RGB24, 0),
                SDL_FreeSurface);
  return opaque && IMG_SavePNG(opaque.get(), path) == 0;
}

void Canvas::showFrame() { screen_->present(); }

// Content that is completely inside the clip can join a batch without one.
Batch& Canvas::batchFor(Texture* texture, bool grey, const Rect& pixelBounds) {
  const PixelBox& clip = clips_.back();
  const bool isInside = visiblePart(clip, pixelBounds) == pixelBounds;
  return batches_.join({Ref<Texture>(texture), grey && texture && !texture->isPage(), state.blend,
                        isInside ? screen_->area() : clip},
                       pixelBounds);
}

void Canvas::flush() {
  if (!needsRedraw()) batches_.sendTo(*screen_);
  batches_.clear();
}

// --- Clips and places ---

void Canvas::pushClip(Rect box) {
  const Rect pixelBounds = hasArea(box) ? (toPixels_ * state.transform).apply(box) : Rect{};
  const Rect visible = visiblePart(clips_.back(), pixelBounds);
  const int left = int(std::lround(visible.x)), top = int(std::lround(visible.y));
  const int right = int(std::lround(visible.right())), bottom = int(std::lround(visible.top()));
  clips_.push_back({left, top, right - left, bottom - top});
}

void Canvas::popClip() { clips_.pop_back(); }

float Canvas::pixelsPerPoint() const { return (toPixels_ * state.transform).scale(); }

Vec2 Canvas::onWholePixel(Vec2 point) const {
  auto toPixels = toPixels_ * state.transform;
  if (toPixels.b != 0 || toPixels.c != 0 || toPixels.a == 0 || toPixels.d == 0)
    return point;  // rotated: none matches
  auto pixel = toPixels.apply(point);
  return {(std::round(pixel.x) - toPixels.tx) / toPixels.a,
          (std::round(pixel.y) - toPixels.ty) / toPixels.d};
}

// --- Content ---

Color Canvas::shade(Color color) const {
  color = color * state.tint;
  if (state.grey) color.r = color.g = color.b = color.luminance();
  return color;
}

// Whether the content is inside the clip at least partly. If not, it isn't drawn.
bool Canvas::isVisible(const Rect& pixelBounds) {
  const PixelBox& clip = clips_.back();
  const bool isInClip = !clip.empty() && pixelBounds.x < float(clip.x + clip.width) &&
                        pixelBounds.right() > float(clip.x) &&
                        pixelBounds.y < float(clip.y + clip.height) &&
                        pixelBounds.top() > float(clip.y);
  if (isInClip && maskBox_) maskBox_ = maskBox_->united(visiblePart(clip, pixelBounds));
  return isInClip;
}

// Whether a vector image is rasterized, or needs none. If it is only displayed larger than before,
// it may stay blurred for a moment, until a sharper one is ready.
bool Canvas::isReady(Texture& texture, float displayedScale) {
  if (texture.finenessFor(displayedScale) == 0) return true;
  const Ref<Texture> textureRef(&texture);
  if (texture.isRasterized() && rasterizeFinerLater(textureRef, displayedScale)) return true;
  missingImages_.addFor(textureRef, displayedScale);
  return false;
}

void Canvas::drawQuad(Texture* texture, Rect region, Rect box, Color top, Color bottom,
                      float imageScale) {
  const auto toPixels = toPixels_ * state.transform;
  const float displayedScale = toPixels.scale() * imageScale;
  const Rect pixelBounds = toPixels.apply(box);
  if (!hasArea(box) || !(displayedScale > 0) || !isVisible(pixelBounds)) return;
  if (texture && !isReady(*texture, displayedScale)) return;
  Rect uv;
  const Texture::AtlasRegion* atlasRegion = nullptr;
  if (texture) {
    const auto [width, height] = texture->size();
    uv = {region.x / width, region.y / height, region.width / width, region.height / height};
    atlasRegion = textureAtlas().findOrAddRegion(*texture, uv, state.grey);
  }
  Batch& batch = batchFor(atlasRegion ? atlasRegion->page.get() : texture, state.grey, pixelBounds);
  const int vertex = int(batch.vertices.size());
  const auto upperColor = shade(top);
  const auto lowerColor = top == bottom ? upperColor : shade(bottom);
  const auto corner = [&](float x, float y, Color color, float u, float v) {
    const auto point = toPixels.apply(Vec2{x, y});
    return Vertex{point, color, atlasRegion ? atlasRegion->toPage({u, v}) : Vec2{u, v}};
  };
  batch.vertices.insert(batch.vertices.end(),
                        {corner(box.x, box.top(), upperColor, uv.x, uv.y),
                         corner(box.right(), box.top(), upperColor, uv.right(), uv.y),
                         corner(box.right(), box.y, lowerColor, uv.right(), uv.top()),
                         corner(box.x, box.y, lowerColor, uv.x, uv.top())});
  batch.indices.insert(batch.indices.end(),
                       {vertex, vertex + 1, vertex + 2, vertex, vertex + 2, vertex + 3});
}

void Canvas::fill(Rect box, Color color) { drawQuad(nullptr, {}, box, color, color); }

// Draws a part of a picture, in points from its lower left. Trimmed edges belong to the picture,
// but there is nothing to draw in them.
void Canvas::drawPart(const Picture& picture, Rect from, Rect to, float imageScale) {
  auto region = picture.region;
  auto offset = picture.offset;
  auto visible = from.intersected({offset.x, offset.y, region.width, region.height});
  if (visible.empty() || to.empty()) return;
  const size_t missingCount = missingImages_.count();
  float scaleX = to.width / from.width, scaleY = to.height / from.height;
  drawQuad(picture.texture.get(),
           {region.x + visible.x - offset.x, region.y + region.height - (visible.top() - offset.y),
            visible.width, visible.height},
           {to.x + (visible.x - from.x) * scaleX, to.y + (visible.y - from.y) * scaleY,
            visible.width * scaleX, visible.height * scaleY},
           {}, {}, imageScale);
  if (picture.isPlaceholder && !picture.texture->isRasterized() &&
      missingImages_.count() > missingCount)
    logError("missing picture: %s", picture.name.c_str());
}

void Canvas::drawPicture(const Picture& picture, Rect box) {
  const auto [width, height] = picture.size;
  drawPart(picture, {0, 0, width, height}, box, std::max(box.width / width, box.height / height));
}

void Canvas::drawNineSlice(const Picture& picture, Rect box, Rect middle) {
  struct Borders {
    float from[4], to[4];
  };
  // If there isn't enough space, both edges shrink by the same factor. If there is nothing between
  // them, they fill the space. What is stretched between them needn't be rasterized larger.
  auto bordersOf = [](float size, float begin, float end, float start, float length) {
    const bool hasMiddle = begin < end;
    if (!hasMiddle) begin = end = (begin + end) / 2;
    float endCap = size - end, scale = length / std::max(begin + endCap, 1.f);
    if (hasMiddle) scale = std::min(1.f, scale);
    return Borders{{0, begin, end, size},
                   {start, start + begin * scale, start + length - endCap * scale, start + length}};
  };
  auto x = bordersOf(picture.size.width, middle.x, middle.right(), box.x, box.width);
  auto y = bordersOf(picture.size.height, middle.y, middle.top(), box.y, box.height);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      drawPart(
          picture,
          {x.from[column], y.from[row], x.from[column + 1] - x.from[column],
           y.from[row + 1] - y.from[row]},
          {x.to[column], y.to[row], x.to[column + 1] - x.to[column], y.to[row + 1] - y.to[row]});
}

// Starts at the upper left.
void Canvas::drawTiles(const Picture& picture, Rect box) {
  auto [width, height] = picture.size;
  if (picture.size.empty()) return;
  for (float top = box.top(); top > box.y; top -= height)
    for (float x = box.x; x < box.right(); x += width) {
      float w = std::min(width, box.right() - x), h = std::min(height, top - box.y);
      drawPart(picture, {0, height - h, w, h}, {x, top - h, w, h});
    }
}

void Canvas::drawTriangles(Texture* texture, const std::vector<Vertex>& vertices,
                           const std::vector<int>& indices) {
  const auto toPixels = toPixels_ * state.transform;
  const float displayedScale = toPixels.scale();
  if (indices.empty() || !(displayedScale > 0)) return;
  Vec2 low = toPixels.apply(vertices[0].point), high = low;
  for (const auto& vertex : vertices) {
    const Vec2 pixel = toPixels.apply(vertex.point);
    if (!std::isfinite(pixel.x + pixel.y)) return;
    low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
    high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
  }
  const Rect pixelBounds{low.x, low.y, high.x - low.x, high.y - low.y};
  if (!isVisible(pixelBounds)) return;
  if (texture && !isReady(*texture, displayedScale)) return;
  const auto* atlasRegion =
      texture ? textureAtlas().findOrAddRegion(*texture, {0, 0, 1, 1}, state.grey) : nullptr;
  Batch& batch = batchFor(atlasRegion ? atlasRegion->page.get() : texture, state.grey, pixelBounds);
  const int firstVertex = int(batch.vertices.size());
  for (auto& [point, color, uv] : vertices)
    batch.vertices.push_back(
        {toPixels.apply(point), shade(color), atlasRegion ? atlasRegion->toPage(uv) : uv});
  for (int i : indices) batch.indices.push_back(firstVertex + i);
}

// --- Layers: as large as the frame. Only masks need them. ---

void Canvas::beginLayer() {
  flush();
  screen_->pushLayer();
}

// Draws the mask to a new layer, which stays there. Returns the area that it covers.
PixelBox Canvas::drawMask(const std::function<void()>& stencil) {
  const auto previousBox = std::exchange(maskBox_, Rect{});
  beginLayer();
  stencil();
  const Rect box = *std::exchange(maskBox_, previousBox);
  if (box.empty()) return {};
  const int left = int(std::floor(box.x)), top = int(std::floor(box.y));
  return clips_.back().intersected(
      {left, top, int(std::ceil(box.right())) - left, int(std::ceil(box.top())) - top});
}

void Canvas::mergeLayers(float threshold, bool isInverted) {
  flush();
  screen_->mergeLayers(clips_.back(), threshold, isInverted);
}
