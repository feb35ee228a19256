// What a canvas draws on: a window through SDL's renderer, or memory. Works in pixels, y down.
#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "engine/draw/Texture.h"

struct SDL_Window;

enum class Blend { Normal, Add };

struct Vertex {
  Vec2 point;
  Color color;
  Vec2 uv;  // 0 to 1 of the texture, y down
};

struct PixelBox {
  int x = 0, y = 0, width = 0, height = 0;

  bool operator==(const PixelBox&) const = default;
  bool empty() const { return width <= 0 || height <= 0; }
  PixelBox met(const PixelBox& o) const {
    const int left = std::max(x, o.x), top = std::max(y, o.y);
    return {left, top, std::min(x + width, o.x + o.width) - left,
            std::min(y + height, o.y + o.height) - top};
  }
  // What is left around a box inside: below, above, beside it.
  std::array<PixelBox, 4> without(const PixelBox& o) const {
    if (o.empty()) return {*this};
    const int foot = o.y + o.height, right = o.x + o.width;
    return {PixelBox{x, y, width, o.y - y},
            {x, foot, width, y + height - foot},
            {x, o.y, o.x - x, o.height},
            {right, o.y, x + width - right, o.height}};
  }
};

struct RenderState {
  Ref<Texture> texture;  // null: only the colours
  bool grey = false;
  Blend blend = Blend::Normal;
  PixelBox clip;

  bool operator==(const RenderState&) const = default;
};

// Triangles that go out together.
struct Batch : RenderState {
  std::vector<Vertex> vertices;
  std::vector<int> indices;
};

class RenderTarget {
 public:
  static std::unique_ptr<RenderTarget> ofWindow(SDL_Window* window);
  static std::unique_ptr<RenderTarget> inMemory(int width, int height);
  virtual ~RenderTarget() = default;

  virtual PixelBox area() const = 0;
  virtual void begin(Color background) = 0;
  virtual void draw(const Batch& batch) = 0;
  virtual void present() = 0;

  // What is drawn goes to a transparent layer, until the layer is taken away again.
  virtual void pushLayer() = 0;
  virtual void popLayer() = 0;
  // Takes the upper two away and draws the upper one where the other is not fainter than the
  // threshold, or where it is.
  virtual void mergeLayers(PixelBox box, float threshold, bool inverted);
  virtual Pixels read(PixelBox box) = 0;
  virtual void write(PixelBox box, const Pixels& pixels) = 0;
};
