// The target of a canvas: a window, through SDL's renderer, or memory. Positions are in pixels, y
// down.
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
  PixelBox intersected(const PixelBox& o) const {
    const int left = std::max(x, o.x), top = std::max(y, o.y);
    return {left, top, std::min(x + width, o.x + o.width) - left,
            std::min(y + height, o.y + o.height) - top};
  }
  // The four boxes that remain around a box inside this one.
  std::array<PixelBox, 4> without(const PixelBox& o) const {
    if (o.empty()) return {*this};
    const int bottom = o.y + o.height, right = o.x + o.width;
    return {PixelBox{x, y, width, o.y - y},
            {x, bottom, width, y + height - bottom},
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

// Triangles that are drawn in one call.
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

  // After pushLayer() everything is drawn to a new transparent layer. popLayer() deletes it.
  virtual void pushLayer() = 0;
  virtual void popLayer() = 0;
  // Deletes the top layer (the content) and the one below it (the mask). Draws the content where
  // the mask's opacity is above the threshold, or if inverted, where it isn't.
  virtual void mergeLayers(PixelBox box, float threshold, bool isInverted);
  virtual Pixels read(PixelBox box) = 0;
  virtual void write(PixelBox box, const Pixels& pixels) = 0;
};
