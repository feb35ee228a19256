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
  Vec2 position;
  Color color;
  Vec2 uv;  // 0 to 1 of the texture, y down
};

struct PixelBox {
  int x = 0, y = 0, width = 0, height = 0;

  bool operator==(const PixelBox&) const = default;
  bool empty() const { return width <= 0 || height <= 0; }
  PixelBox intersected(const PixelBox& other) const {
    const int left = std::max(x, other.x), top = std::max(y, other.y);
    return {left, top, std::min(x + width, other.x + other.width) - left,
            std::min(y + height, other.y + other.height) - top};
  }
  // The four boxes that remain around a box inside this one.
  std::array<PixelBox, 4> without(const PixelBox& hole) const {
    if (hole.empty()) return {*this};
    const int bottom = hole.y + hole.height, right = hole.x + hole.width;
    return {PixelBox{x, y, width, hole.y - y},
            {x, bottom, width, y + height - bottom},
            {x, hole.y, hole.x - x, hole.height},
            {right, hole.y, x + width - right, hole.height}};
  }
};

struct RenderState {
  Ref<Texture> texture;  // null: only the colours
  bool isGrey = false;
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
  virtual void beginFrame(Color background) = 0;
  virtual void draw(const Batch& batch) = 0;
  virtual void present() = 0;

  // After pushLayer() everything is drawn to a new transparent layer. popLayer() deletes it.
  virtual void pushLayer() = 0;
  virtual void popLayer() = 0;
  // Deletes the top layer (the content) and the one below it (the mask). Draws the content where
  // the mask's opacity is above the threshold, or if inverted, where it isn't.
  virtual void mergeLayers(PixelBox box, float alphaThreshold, bool isInverted);
  virtual Pixels read(PixelBox box) = 0;
  virtual void write(PixelBox box, const Pixels& pixels) = 0;
};
