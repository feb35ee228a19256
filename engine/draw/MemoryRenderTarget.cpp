#include <SDL2/SDL_surface.h>

#include <cmath>

#include "engine/draw/RenderTarget.h"

namespace {

uint32_t packed(Color c) {
  return uint32_t(c.a) << 24 | uint32_t(c.r) << 16 | uint32_t(c.g) << 8 | c.b;
}

// Returns two of a pixel's four channels: 0 for blue and red, 8 for green and alpha.
constexpr uint32_t kPairMask = 0xff00ff;
uint32_t pair(uint32_t pixel, int shift) { return pixel >> shift & kPairMask; }

// Interpolates between two pixels. 'fraction' is from 0 to 256.
uint32_t mixed(uint32_t from, uint32_t to, uint32_t fraction) {
  auto channelPair = [&](int shift) {
    return (pair(from, shift) * (256 - fraction) + pair(to, shift) * fraction) >> 8 & kPairMask;
  };
  return channelPair(0) | channelPair(8) << 8;
}

uint32_t tinted(uint32_t pixel, uint32_t tint) {
  if (tint == 0xffffffff) return pixel;
  uint32_t result = 0;
  for (int shift = 0; shift < 32; shift += 8)
    result |= ((pixel >> shift & 255) * (tint >> shift & 255) + 127) / 255 << shift;
  return result;
}

uint32_t blended(uint32_t below, uint32_t over, Blend blend) {
  const uint32_t alpha = over >> 24, factor = alpha + (alpha >> 7);  // 0 to 256
  if (alpha == 0) return below;
  if (blend == Blend::Normal) {
    if (alpha == 255) return over;
    return mixed(below, over | 0xff000000, factor);
  }
  uint32_t result = below & 0xff000000;
  for (int shift = 0; shift < 24; shift += 8)
    result |= std::min(255u, (below >> shift & 255) + ((over >> shift & 255) * factor >> 8))
              << shift;
  return result;
}

// Reads a picture with bilinear filtering. Positions are in 1/65536 of a pixel.
class Sampler {
 public:
  explicit Sampler(const Pixels& pixels)
      : first_(rowOf(pixels, 0)),
        stride_(pixels->pitch / 4),
        right_(pixels->w - 1),
        bottom_(pixels->h - 1) {}

  uint32_t at(int64_t u, int64_t v) const {
    const int x = int(u >> 16), y = int(v >> 16);
    const uint32_t *upper = line(y), *lower = line(y + 1);
    const int left = std::clamp(x, 0, right_), right = std::clamp(x + 1, 0, right_);
    const auto fractionX = uint32_t(u >> 8 & 255), fractionY = uint32_t(v >> 8 & 255);
    const auto upperPixel =
        upper[left] == upper[right] ? upper[left] : mixed(upper[left], upper[right], fractionX);
    const auto lowerPixel =
        lower[left] == lower[right] ? lower[left] : mixed(lower[left], lower[right], fractionX);
    return upperPixel == lowerPixel ? upperPixel : mixed(upperPixel, lowerPixel, fractionY);
  }

 private:
  const uint32_t* line(int y) const { return first_ + std::clamp(y, 0, bottom_) * stride_; }

  const uint32_t* first_;
  int stride_, right_, bottom_;
};

// A value that is interpolated linearly over a triangle.
struct Slope {
  float stepX = 0, stepY = 0, origin = 0;

  Slope(const Vertex& a, const Vertex& b, const Vertex& c, float doubleArea, const auto& value) {
    const float ab = value(b) - value(a), ac = value(c) - value(a);
    stepX = (ab * (c.point.y - a.point.y) - ac * (b.point.y - a.point.y)) / doubleArea;
    stepY = (ac * (b.point.x - a.point.x) - ab * (c.point.x - a.point.x)) / doubleArea;
    origin = value(a) - stepX * a.point.x - stepY * a.point.y;
  }
  float at(float x, float y) const { return origin + stepX * x + stepY * y; }
};

class MemoryRenderTarget : public RenderTarget {
 public:
  MemoryRenderTarget(int width, int height) : layers_{makePixels(width, height)} {}

  PixelBox area() const override { return {0, 0, layers_[0]->w, layers_[0]->h}; }

  void begin(Color background) override {
    layers_.resize(1);
    SDL_FillRect(layers_[0].get(), nullptr, packed(background));
  }

  void present() override {}
  void pushLayer() override { layers_.push_back(makePixels(area().width, area().height)); }
  void popLayer() override { layers_.pop_back(); }

  Pixels read(PixelBox box) override {
    auto pixels = makePixels(box.width, box.height);
    for (int y = 0; y < box.height; ++y)
      std::copy_n(rowOf(layers_.back(), box.y + y) + box.x, box.width, rowOf(pixels, y));
    return pixels;
  }

  void write(PixelBox box, const Pixels& pixels) override {
    for (int y = 0; y < box.height; ++y)
      std::copy_n(rowOf(pixels, y), box.width, rowOf(layers_.back(), box.y + y) + box.x);
  }

  void draw(const Batch& batch) override {
    auto pixels = batch.texture ? batch.texture->greyOrSelf(batch.grey).pixels() : nullptr;
    for (size_t i = 0; i < batch.indices.size(); i += 3)
      drawTriangle(batch, pixels, batch.vertices[batch.indices[i]],
                   batch.vertices[batch.indices[i + 1]], batch.vertices[batch.indices[i + 2]]);
  }

 private:
  // A pixel is drawn if its centre is in the triangle. So there are no gaps or overlaps between
  // neighbours.
  void drawTriangle(const Batch& batch, const Pixels& pixels, const Vertex& a, const Vertex& b,
                    const Vertex& c) {
    const float doubleArea = (b.point.x - a.point.x) * (c.point.y - a.point.y) -
                             (c.point.x - a.point.x) * (b.point.y - a.point.y);
    if (doubleArea == 0 || !std::isfinite(doubleArea)) return;
    const float width = pixels ? float(pixels->w) : 1, height = pixels ? float(pixels->h) : 1;
    const Slope u(a, b, c, doubleArea, [&](const Vertex& vertex) { return vertex.uv.x * width; });
    const Slope v(a, b, c, doubleArea, [&](const Vertex& vertex) { return vertex.uv.y * height; });
    const bool isOneColour = a.color == b.color && b.color == c.color;
    const auto channel = [&](auto member) {
      return Slope(a, b, c, doubleArea,
                   [member](const Vertex& vertex) { return float(vertex.color.*member); });
    };
    const Slope red = channel(&Color::r), green = channel(&Color::g), blue = channel(&Color::b),
                alpha = channel(&Color::a);
    const auto colourAt = [&](float x, float y) {
      const auto level = [&](const Slope& slope) {
        return uint8_t(std::clamp(slope.at(x, y) + 0.5f, 0.f, 255.f));
      };
      return packed({level(red), level(green), level(blue), level(alpha)});
    };

    const auto [top, bottom] = std::minmax({a.point.y, b.point.y, c.point.y});
    const int firstRow = std::max(firstPixelFrom(top), batch.clip.y);
    const int endRow = std::min(firstPixelFrom(bottom), batch.clip.y + batch.clip.height);
    for (int y = firstRow; y < endRow; ++y) {
      const float centerY = float(y) + 0.5f;
      float from = 1e9f, to = -1e9f;
      includeCrossing(a, b, centerY, from, to);
      includeCrossing(b, c, centerY, from, to);
      includeCrossing(c, a, centerY, from, to);
      const int start = std::max(firstPixelFrom(from), batch.clip.x);
      const int end = std::min(firstPixelFrom(to), batch.clip.x + batch.clip.width);
      if (start >= end) continue;
      auto* row = rowOf(layers_.back(), y);
      uint32_t tint = packed(a.color);
      if (!pixels) {
        for (int x = start; x < end; ++x) {
          if (!isOneColour) tint = colourAt(float(x) + 0.5f, centerY);
          row[x] = blended(row[x], tint, batch.blend);
        }
        continue;
      }
      const Sampler sampler(pixels);
      auto positionU = int64_t((u.at(float(start) + 0.5f, centerY) - 0.5f) * 65536);
      auto positionV = int64_t((v.at(float(start) + 0.5f, centerY) - 0.5f) * 65536);
      const auto stepU = int64_t(u.stepX * 65536), stepV = int64_t(v.stepX * 65536);
      for (int x = start; x < end; ++x, positionU += stepU, positionV += stepV) {
        if (!isOneColour) tint = colourAt(float(x) + 0.5f, centerY);
        row[x] = blended(row[x], tinted(sampler.at(positionU, positionV), tint), batch.blend);
      }
    }
  }

  // The first pixel whose centre isn't before this position.
  static int firstPixelFrom(float position) {
    return int(std::ceil(std::clamp(position, -1e6f, 1e6f) - 0.5f));
  }

  // Extends the range to where a row crosses an edge. Both triangles at an edge get exactly the
  // same position.
  static void includeCrossing(const Vertex& a, const Vertex& b, float y, float& from, float& to) {
    const auto &upper = a.point.y < b.point.y ? a.point : b.point,
               &lower = a.point.y < b.point.y ? b.point : a.point;
    if (y < upper.y || y >= lower.y) return;
    const float x = upper.x + (lower.x - upper.x) * ((y - upper.y) / (lower.y - upper.y));
    from = std::min(from, x);
    to = std::max(to, x);
  }

  std::vector<Pixels> layers_;
};

}  // namespace

std::unique_ptr<RenderTarget> RenderTarget::inMemory(int width, int height) {
  return std::make_unique<MemoryRenderTarget>(width, height);
}
