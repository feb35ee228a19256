#include "engine/draw/Canvas.h"

#include <SDL2/SDL_image.h>

#include <cmath>

#include "engine/core/Log.h"
#include "engine/draw/Picture.h"
#include "engine/draw/RasterizeAhead.h"
#include "engine/draw/TextureAtlas.h"

namespace {

// Off screen everything is drawn larger and scaled down in the end, which gives smooth edges.
constexpr int kOversize = 2;

Pixels scaledDown(const SDL_Surface& large) {
  auto small = makePixels(large.w / kOversize, large.h / kOversize);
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
bool isAny(const Rect& box) { return box.width > 0 && box.height > 0; }

Rect inClip(const PixelBox& clip, const Rect& pixels) {
  const Rect seen =
      pixels.intersected({float(clip.x), float(clip.y), float(clip.width), float(clip.height)});
  return isAny(seen) ? seen : Rect{};
}

}  // namespace

Canvas::Canvas(SDL_Window* window, Size frame) : oversize_(!window) {
  if (window) screen_ = RenderTarget::ofWindow(window);
  resize(frame);
}

Canvas::~Canvas() = default;

void Canvas::resize(Size frame) {
  frame_ = frame;
  if (oversize_) screen_ = nullptr;  // a window's render target has the size of the window
}

// --- Frames ---

void Canvas::drawFrame(Affine designToFrame, Color background,
                       const std::function<void()>& content) {
  for (rehearsals_ = kRehearsals;; --rehearsals_) {
    places_ = textureAtlas().countTaken();
    beginFrame(designToFrame, background);
    content();
    flush();
    if (!lacksAny()) return;
    std::exchange(missing_, {}).rasterizeNow();
  }
}

// Whether content must be drawn again: vector images were missing, or the texture atlas got new
// pictures. Changing an atlas page while a graphics card draws from it is slow.
bool Canvas::lacksAny() const {
  return rehearsals_ > 0 && (!missing_.empty() || places_ != textureAtlas().countTaken());
}

void Canvas::beginFrame(Affine designToFrame, Color background) {
  if (!screen_)  // created late, since frames off screen are seldom drawn
    screen_ = RenderTarget::inMemory(int(frame_.width) * kOversize, int(frame_.height) * kOversize);
  const float size = oversize_ ? kOversize : 1;
  toPixels_ = Affine{size, 0, 0, size} * designToFrame;
  clips_ = {screen_->area()};
  state = {};
  batches_.begin(clips_[0]);
  screen_->begin(background);
}

Pixels Canvas::shot() {
  auto pixels = screen_->read(clips_[0]);
  return oversize_ ? scaledDown(*pixels) : pixels;
}

bool Canvas::savePng(const char* path) {
  Pixels opaque(SDL_ConvertSurfaceFormat(shot().get(), SDL_PIXELFORMAT_RGB24, 0), SDL_FreeSurface);
  return opaque && IMG_SavePNG(opaque.get(), path) == 0;
}

void Canvas::showFrame() { screen_->present(); }

// Content that is completely inside the clip can join a batch without one.
Batch& Canvas::join(Texture* texture, bool grey, const Rect& pixels) {
  const PixelBox& clip = clips_.back();
  const bool whole = inClip(clip, pixels) == pixels;
  return batches_.join({Ref<Texture>(texture), grey && texture && !texture->isPage(), state.blend,
                        whole ? screen_->area() : clip},
                       pixels);
}

void Canvas::flush() {
  if (!lacksAny()) batches_.sendTo(*screen_);
  batches_.clear();
}

// --- Clips and places ---

void Canvas::pushClip(Rect box) {
  const Rect all = isAny(box) ? (toPixels_ * state.transform).apply(box) : Rect{};
  const Rect seen = inClip(clips_.back(), all);
  const int left = int(std::lround(seen.x)), top = int(std::lround(seen.y));
  const int right = int(std::lround(seen.right())), foot = int(std::lround(seen.top()));
  clips_.push_back({left, top, right - left, foot - top});
}

void Canvas::popClip() { clips_.pop_back(); }

float Canvas::pixelsPerPoint() const { return (toPixels_ * state.transform).scale(); }

Vec2 Canvas::onWholePixel(Vec2 point) const {
  auto map = toPixels_ * state.transform;
  if (map.b != 0 || map.c != 0 || map.a == 0 || map.d == 0) return point;  // rotated: none matches
  auto pixel = map.apply(point);
  return {(std::round(pixel.x) - map.tx) / map.a, (std::round(pixel.y) - map.ty) / map.d};
}

// --- Content ---

Color Canvas::shade(Color color) const {
  color = color * state.tint;
  if (state.grey) color.r = color.g = color.b = color.luminance();
  return color;
}

// Whether the content is inside the clip at least partly. If not, it isn't drawn.
bool Canvas::isSeen(const Rect& pixels) {
  const PixelBox& clip = clips_.back();
  const bool seen = !clip.empty() && pixels.x < float(clip.x + clip.width) &&
                    pixels.right() > float(clip.x) && pixels.y < float(clip.y + clip.height) &&
                    pixels.top() > float(clip.y);
  if (seen && drawn_) drawn_ = drawn_->united(inClip(clip, pixels));
  return seen;
}

// Whether a vector image is rasterized, or needs none. If it is only displayed larger than before,
// it may stay blurred for a moment, until a sharper one is ready.
bool Canvas::isPainted(Texture& texture, float sharpness) {
  if (texture.finenessFor(sharpness) == 0) return true;
  const Ref<Texture> shared(&texture);
  if (texture.isPainted() && rasterizeFiner(shared, sharpness)) return true;
  missing_.addFor(shared, sharpness);
  return false;
}

void Canvas::quad(Texture* texture, Rect region, Rect box, Color top, Color bottom, float scale) {
  const auto map = toPixels_ * state.transform;
  const float sharpness = map.scale() * scale;
  const Rect pixels = map.apply(box);
  if (!isAny(box) || !(sharpness > 0) || !isSeen(pixels)) return;
  if (texture && !isPainted(*texture, sharpness)) return;
  Rect uv;
  const Texture::AtlasRegion* spot = nullptr;
  if (texture) {
    const auto [width, height] = texture->size();
    uv = {region.x / width, region.y / height, region.width / width, region.height / height};
    spot = textureAtlas().findOrAddRegion(*texture, uv, state.grey);
  }
  Batch& batch = join(spot ? spot->page.get() : texture, state.grey, pixels);
  const int first = int(batch.vertices.size());
  const auto upper = shade(top);
  const auto lower = top == bottom ? upper : shade(bottom);
  const auto corner = [&](float x, float y, Color color, float u, float v) {
    const auto point = map.apply(Vec2{x, y});
    return Vertex{point, color, spot ? spot->place({u, v}) : Vec2{u, v}};
  };
  batch.vertices.insert(batch.vertices.end(),
                        {corner(box.x, box.top(), upper, uv.x, uv.y),
                         corner(box.right(), box.top(), upper, uv.right(), uv.y),
                         corner(box.right(), box.y, lower, uv.right(), uv.top()),
                         corner(box.x, box.y, lower, uv.x, uv.top())});
  batch.indices.insert(batch.indices.end(),
                       {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Canvas::fill(Rect box, Color color) { quad(nullptr, {}, box, color, color); }

// Draws a part of a picture, in points from its lower left. Trimmed edges belong to the picture,
// but there is nothing to draw in them.
void Canvas::part(const Picture& picture, Rect from, Rect to, float scale) {
  auto region = picture.region;
  auto offset = picture.offset;
  auto seen = from.intersected({offset.x, offset.y, region.width, region.height});
  if (seen.empty() || to.empty()) return;
  const size_t missing = missing_.count();
  float kx = to.width / from.width, ky = to.height / from.height;
  quad(picture.texture.get(),
       {region.x + seen.x - offset.x, region.y + region.height - (seen.top() - offset.y),
        seen.width, seen.height},
       {to.x + (seen.x - from.x) * kx, to.y + (seen.y - from.y) * ky, seen.width * kx,
        seen.height * ky},
       {}, {}, scale);
  if (picture.isPlaceholder && !picture.texture->isPainted() && missing_.count() > missing)
    logError("missing picture: %s", picture.name.c_str());
}

void Canvas::picture(const Picture& picture, Rect box) {
  const auto [width, height] = picture.size;
  part(picture, {0, 0, width, height}, box, std::max(box.width / width, box.height / height));
}

void Canvas::nineSlice(const Picture& picture, Rect box, Rect caps) {
  struct Cut {
    float from[4], to[4];
  };
  // If there isn't enough space, both edges shrink by the same factor. If there is nothing between
  // them, they fill the space. What is stretched between them needn't be rasterized larger.
  auto cut = [](float size, float begin, float end, float at, float room) {
    const bool hasMiddle = begin < end;
    if (!hasMiddle) begin = end = (begin + end) / 2;
    float far = size - end, k = room / std::max(begin + far, 1.f);
    if (hasMiddle) k = std::min(1.f, k);
    return Cut{{0, begin, end, size}, {at, at + begin * k, at + room - far * k, at + room}};
  };
  auto x = cut(picture.size.width, caps.x, caps.right(), box.x, box.width);
  auto y = cut(picture.size.height, caps.y, caps.top(), box.y, box.height);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      part(picture,
           {x.from[column], y.from[row], x.from[column + 1] - x.from[column],
            y.from[row + 1] - y.from[row]},
           {x.to[column], y.to[row], x.to[column + 1] - x.to[column], y.to[row + 1] - y.to[row]});
}

// Starts at the upper left.
void Canvas::tiled(const Picture& picture, Rect box) {
  auto [width, height] = picture.size;
  if (picture.size.empty()) return;
  for (float top = box.top(); top > box.y; top -= height)
    for (float x = box.x; x < box.right(); x += width) {
      float w = std::min(width, box.right() - x), h = std::min(height, top - box.y);
      part(picture, {0, height - h, w, h}, {x, top - h, w, h});
    }
}

void Canvas::triangles(Texture* texture, const std::vector<Vertex>& vertices,
                       const std::vector<int>& indices) {
  const auto map = toPixels_ * state.transform;
  const float sharpness = map.scale();
  if (indices.empty() || !(sharpness > 0)) return;
  Vec2 low = map.apply(vertices[0].point), high = low;
  for (const auto& vertex : vertices) {
    const Vec2 at = map.apply(vertex.point);
    if (!std::isfinite(at.x + at.y)) return;
    low = {std::min(low.x, at.x), std::min(low.y, at.y)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y)};
  }
  const Rect pixels{low.x, low.y, high.x - low.x, high.y - low.y};
  if (!isSeen(pixels)) return;
  if (texture && !isPainted(*texture, sharpness)) return;
  const auto* spot =
      texture ? textureAtlas().findOrAddRegion(*texture, {0, 0, 1, 1}, state.grey) : nullptr;
  Batch& batch = join(spot ? spot->page.get() : texture, state.grey, pixels);
  const int first = int(batch.vertices.size());
  for (auto& [point, color, uv] : vertices)
    batch.vertices.push_back({map.apply(point), shade(color), spot ? spot->place(uv) : uv});
  for (int i : indices) batch.indices.push_back(first + i);
}

// --- Layers: as large as the frame. Only masks need them. ---

void Canvas::beginLayer() {
  flush();
  screen_->pushLayer();
}

// Draws the mask to a new layer, which stays there. Returns the area that it covers.
PixelBox Canvas::drawMask(const std::function<void()>& stencil) {
  const auto before = std::exchange(drawn_, Rect{});
  beginLayer();
  stencil();
  const Rect box = *std::exchange(drawn_, before);
  if (box.empty()) return {};
  const int left = int(std::floor(box.x)), top = int(std::floor(box.y));
  return clips_.back().intersected(
      {left, top, int(std::ceil(box.right())) - left, int(std::ceil(box.top())) - top});
}

void Canvas::mergeLayers(float threshold, bool inverted) {
  flush();
  screen_->mergeLayers(clips_.back(), threshold, inverted);
}
