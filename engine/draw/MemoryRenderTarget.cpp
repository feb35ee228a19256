/*
 * Draws batches of triangles into pixel buffers in main memory, without a graphics card. Each
 * triangle is cut into rows, and each pixel in a row goes through sampling, tinting and blending
 * into the topmost layer. The lowest layer is the frame itself, and the layers pushed above it
 * have its size. Reading and writing also use the topmost layer, so the order of pushes and pops
 * decides where everything lands.
 */
#include <SDL2/SDL_surface.h>

#include <cmath>

#include "engine/draw/RenderTarget.h"

namespace {

// Alpha is in the highest byte, then red, green and blue: opaque red is 0xffff0000.
uint32_t pixelOf(Color color) {
  return uint32_t(color.a) << 24 | uint32_t(color.r) << 16 | uint32_t(color.g) << 8 | color.b;
}

// Returns two of a pixel's four channels. A shift of 0 means blue and red, 8 green and alpha.
constexpr uint32_t kPairMask = 0xff00ff;
// From 0x80ff4020, shift 0 gives 0x00ff0020 and shift 8 gives 0x00800040.
uint32_t channelPair(uint32_t pixel, int shift) { return pixel >> shift & kPairMask; }

// Interpolates between two pixels. 'toWeight' is from 0 to 256.
uint32_t mixed(uint32_t from, uint32_t to, uint32_t toWeight) {
  // Each channel of a pair has 8 free bits above it. The weights add up to 256, so a sum is at
  // most 255 * 256 and never spills into the neighbour. Halfway between 100 and 200, 128 parts of
  // each give 150.
  auto mixedPair = [&](int shift) {
    return (channelPair(from, shift) * (256 - toWeight) + channelPair(to, shift) * toWeight) >> 8 &
           kPairMask;
  };
  return mixedPair(0) | mixedPair(8) << 8;
}

uint32_t tinted(uint32_t pixel, uint32_t tint) {
  if (tint == 0xffffffff) return pixel;
  uint32_t result = 0;
  // Multiplies each channel, alpha included, as fractions of 255. Adding 127 rounds to the
  // nearest: 200 tinted with 128 gives 100.
  for (int shift = 0; shift < 32; shift += 8)
    result |= ((pixel >> shift & 255) * (tint >> shift & 255) + 127) / 255 << shift;
  return result;
}

uint32_t blended(uint32_t background, uint32_t foreground, Blend blend) {
  // Adding the top bit turns 255 into 256, so full alpha counts in full and the division can be a
  // shift by 8.
  const uint32_t alpha = foreground >> 24, weight = alpha + (alpha >> 7);  // 0 to 256
  if (alpha == 0) return background;
  if (blend == Blend::Normal) {
    if (alpha == 255) return foreground;
    // With its alpha set to 255, the foreground moves the background's alpha towards opaque: alpha
    // 128 over an empty pixel gives 128.
    return mixed(background, foreground | 0xff000000, weight);
  }
  // Any other blend adds light: the background keeps its alpha, and channels stop at 255. A
  // foreground of 100 with alpha 128 adds 50, so 200 becomes 250.
  uint32_t result = background & 0xff000000;
  for (int shift = 0; shift < 24; shift += 8)
    result |=
        std::min(255u, (background >> shift & 255) + ((foreground >> shift & 255) * weight >> 8))
        << shift;
  return result;
}

// Reads a picture with bilinear filtering. Positions are in 1/65536 of a pixel.
class Sampler {
 public:
  // Keeps a bare pointer to the pixels, so they have to outlive the sampler.
  explicit Sampler(const Pixels& pixels)
      : firstPixel_(rowOf(pixels, 0)),
        pixelsPerRow_(pixels->pitch / 4),
        maxX_(pixels->w - 1),
        maxY_(pixels->h - 1) {}

  uint32_t pixelAt(int64_t u, int64_t v) const {
    // Whole positions are the centres of pixels here. 98304 is 1.5, which gives x = 1 and a
    // fraction of 128, an equal mix of pixels 1 and 2. Beyond the edges the outermost pixel is
    // repeated.
    const int x = int(u >> 16), y = int(v >> 16);
    const uint32_t *upperRow = rowAt(y), *lowerRow = rowAt(y + 1);
    const int left = std::clamp(x, 0, maxX_), right = std::clamp(x + 1, 0, maxX_);
    const auto fractionX = uint32_t(u >> 8 & 255), fractionY = uint32_t(v >> 8 & 255);
    // Equal neighbours would mix to themselves, so plain areas can skip the arithmetic.
    const auto upperPixel = upperRow[left] == upperRow[right]
                                ? upperRow[left]
                                : mixed(upperRow[left], upperRow[right], fractionX);
    const auto lowerPixel = lowerRow[left] == lowerRow[right]
                                ? lowerRow[left]
                                : mixed(lowerRow[left], lowerRow[right], fractionX);
    return upperPixel == lowerPixel ? upperPixel : mixed(upperPixel, lowerPixel, fractionY);
  }

 private:
  const uint32_t* rowAt(int y) const {
    return firstPixel_ + std::clamp(y, 0, maxY_) * pixelsPerRow_;
  }

  const uint32_t* firstPixel_;
  int pixelsPerRow_, maxX_, maxY_;
};

// A value that is interpolated linearly over a triangle.
struct Interpolation {
  // The value at (0, 0) and its change for each pixel to the right and down.
  float changePerX = 0, changePerY = 0, originValue = 0;

  Interpolation(const Vertex& a, const Vertex& b, const Vertex& c, float twiceArea,
                const auto& valueOf) {
    // Solves for the plane through the three vertices. With 0 at (0, 0) and (0, 10), 1 at (10, 0)
    // and a twiceArea of 100, the value changes by 0.1 per x and 0 per y. The sign of twiceArea
    // cancels out, so both windings work, but it must not be zero.
    const float deltaB = valueOf(b) - valueOf(a), deltaC = valueOf(c) - valueOf(a);
    changePerX = (deltaB * (c.position.y - a.position.y) - deltaC * (b.position.y - a.position.y)) /
                 twiceArea;
    changePerY = (deltaC * (b.position.x - a.position.x) - deltaB * (c.position.x - a.position.x)) /
                 twiceArea;
    originValue = valueOf(a) - changePerX * a.position.x - changePerY * a.position.y;
  }
  float at(float x, float y) const { return originValue + changePerX * x + changePerY * y; }
};

class MemoryRenderTarget : public RenderTarget {
 public:
  MemoryRenderTarget(int width, int height) : layers_{makePixels(width, height)} {}

  PixelBox area() const override { return {0, 0, layers_[0]->w, layers_[0]->h}; }

  void beginFrame(Color background) override {
    // Also drops layers that were left over from the frame before.
    layers_.resize(1);
    SDL_FillRect(layers_[0].get(), nullptr, pixelOf(background));
  }

  void present() override {}
  void pushLayer() override { layers_.push_back(makePixels(area().width, area().height)); }
  // The layer's pixels are lost, so they have to be read before. Each call needs its own
  // pushLayer(), because the frame in layers_[0] has to remain for area().
  void popLayer() override { layers_.pop_back(); }

  // Copies rows without clipping, so the box has to lie within the layer. The same holds for
  // write(), which replaces pixels instead of blending them.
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
    // Fetched once for the whole batch, since all its triangles share the texture.
    auto texturePixels =
        batch.texture ? batch.texture->selfOrGreyCopy(batch.isGrey).pixels() : nullptr;
    for (size_t i = 0; i < batch.indices.size(); i += 3)
      drawTriangle(batch, texturePixels, batch.vertices[batch.indices[i]],
                   batch.vertices[batch.indices[i + 1]], batch.vertices[batch.indices[i + 2]]);
  }

 private:
  // A pixel is drawn if its centre is in the triangle. So there are no gaps or overlaps between
  // neighbours.
  void drawTriangle(const Batch& batch, const Pixels& texturePixels, const Vertex& a,
                    const Vertex& b, const Vertex& c) {
    const float twiceArea = (b.position.x - a.position.x) * (c.position.y - a.position.y) -
                            (c.position.x - a.position.x) * (b.position.y - a.position.y);
    // A triangle without area covers no pixel centre, and Interpolation would divide by zero.
    if (twiceArea == 0 || !std::isfinite(twiceArea)) return;
    // Scales texture coordinates from fractions to pixels of the texture.
    const float width = texturePixels ? float(texturePixels->w) : 1,
                height = texturePixels ? float(texturePixels->h) : 1;
    const Interpolation u(a, b, c, twiceArea,
                          [&](const Vertex& vertex) { return vertex.uv.x * width; });
    const Interpolation v(a, b, c, twiceArea,
                          [&](const Vertex& vertex) { return vertex.uv.y * height; });
    const bool isOneColour = a.color == b.color && b.color == c.color;
    const auto interpolateChannel = [&](auto member) {
      return Interpolation(a, b, c, twiceArea,
                           [member](const Vertex& vertex) { return float(vertex.color.*member); });
    };
    const Interpolation red = interpolateChannel(&Color::r), green = interpolateChannel(&Color::g),
                        blue = interpolateChannel(&Color::b), alpha = interpolateChannel(&Color::a);
    const auto colourAt = [&](float x, float y) {
      const auto channelValue = [&](const Interpolation& channel) {
        // Adding 0.5 rounds to the nearest. The clamp catches values that rounding errors push
        // just past those of the vertices.
        return uint8_t(std::clamp(channel.at(x, y) + 0.5f, 0.f, 255.f));
      };
      return pixelOf(
          {channelValue(red), channelValue(green), channelValue(blue), channelValue(alpha)});
    };

    const auto [top, bottom] = std::minmax({a.position.y, b.position.y, c.position.y});
    const int firstRow = std::max(firstPixelFrom(top), batch.clip.y);
    const int endRow = std::min(firstPixelFrom(bottom), batch.clip.y + batch.clip.height);
    for (int y = firstRow; y < endRow; ++y) {
      const float centerY = float(y) + 0.5f;
      // The range starts inverted, so a row that crosses no edge stays empty and is skipped below.
      float leftX = 1e9f, rightX = -1e9f;
      extendRangeToEdge(a, b, centerY, leftX, rightX);
      extendRangeToEdge(b, c, centerY, leftX, rightX);
      extendRangeToEdge(c, a, centerY, leftX, rightX);
      // The end column is excluded, like the end row above, so the next triangle can begin exactly
      // there.
      const int firstColumn = std::max(firstPixelFrom(leftX), batch.clip.x);
      const int endColumn = std::min(firstPixelFrom(rightX), batch.clip.x + batch.clip.width);
      if (firstColumn >= endColumn) continue;
      auto* row = rowOf(layers_.back(), y);
      uint32_t tint = pixelOf(a.color);
      if (!texturePixels) {
        for (int x = firstColumn; x < endColumn; ++x) {
          if (!isOneColour) tint = colourAt(float(x) + 0.5f, centerY);
          row[x] = blended(row[x], tint, batch.blend);
        }
        continue;
      }
      const Sampler sampler(texturePixels);
      // Evaluated at the pixel's centre. Half a pixel is subtracted because the sampler counts
      // from the centres: 10.5 becomes 10, which is exactly pixel 10.
      auto sampleU = int64_t((u.at(float(firstColumn) + 0.5f, centerY) - 0.5f) * 65536);
      auto sampleV = int64_t((v.at(float(firstColumn) + 0.5f, centerY) - 0.5f) * 65536);
      // Along a row the position grows by a fixed step. Each row starts from the plane again, so
      // the error of the rounded step doesn't carry over.
      const auto sampleStepU = int64_t(u.changePerX * 65536),
                 sampleStepV = int64_t(v.changePerX * 65536);
      for (int x = firstColumn; x < endColumn;
           ++x, sampleU += sampleStepU, sampleV += sampleStepV) {
        if (!isOneColour) tint = colourAt(float(x) + 0.5f, centerY);
        row[x] = blended(row[x], tinted(sampler.pixelAt(sampleU, sampleV), tint), batch.blend);
      }
    }
  }

  // The first pixel whose centre isn't before this position.
  static int firstPixelFrom(float position) {
    // Pixel 2 has its centre at 2.5, so 2.5 gives 2 and 2.6 gives 3. The clamp keeps the value
    // within the range of int.
    return int(std::ceil(std::clamp(position, -1e6f, 1e6f) - 0.5f));
  }

  // Extends the range to where a row crosses an edge. Both triangles at an edge get exactly the
  // same position.
  static void extendRangeToEdge(const Vertex& a, const Vertex& b, float y, float& leftX,
                                float& rightX) {
    // Ordering the ends by height makes the arithmetic the same whichever way the edge runs.
    const auto &upper = a.position.y < b.position.y ? a.position : b.position,
               &lower = a.position.y < b.position.y ? b.position : a.position;
    // The upper end counts and the lower one doesn't, so where one edge continues another
    // downwards, a row belongs to just one of them. Level edges always return here, before the
    // division by their height.
    if (y < upper.y || y >= lower.y) return;
    const float x = upper.x + (lower.x - upper.x) * ((y - upper.y) / (lower.y - upper.y));
    leftX = std::min(leftX, x);
    rightX = std::max(rightX, x);
  }

  std::vector<Pixels> layers_;
};

}  // namespace

std::unique_ptr<RenderTarget> RenderTarget::inMemory(int width, int height) {
  return std::make_unique<MemoryRenderTarget>(width, height);
}
