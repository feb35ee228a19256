// What a canvas draws on: a window through SDL's renderer, or memory. Works in pixels, y down.
#pragma once

#include <algorithm>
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
};

// Triangles that go out together, and what they have in common.
struct Batch {
  Ref<Texture> texture;  // null: only the colours
  float sharpness = 1;   // that the texture is needed in
  bool grey = false;
  Blend blend = Blend::Normal;
  PixelBox clip;
  std::vector<Vertex> vertices;
  std::vector<int> indices;
};

class Screen {
 public:
  static std::unique_ptr<Screen> ofWindow(SDL_Window* window);
  static std::unique_ptr<Screen> inMemory(int width, int height);
  virtual ~Screen() = default;

  virtual PixelBox area() const = 0;
  virtual void begin(Color background) = 0;
  virtual void draw(const Batch& batch) = 0;
  virtual void present() = 0;

  // What is drawn goes to a transparent layer, until the layer is taken away again.
  virtual void pushLayer() = 0;
  virtual void popLayer() = 0;
  virtual Pixels read(PixelBox box) = 0;
  virtual void write(PixelBox box, const Pixels& pixels) = 0;
};
