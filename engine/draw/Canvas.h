// Where nodes draw themselves: quads and triangles under the current map, tint and clip.
#pragma once

#include <functional>
#include <optional>

#include "engine/draw/Batches.h"
#include "engine/draw/Paintings.h"

class Picture;

class Canvas {
 public:
  Canvas(SDL_Window* window, Size frame);  // without a window it draws into memory
  ~Canvas();
  void resize(Size frame);  // between frames

  // What the content lacks is painted first, all at once; then it is drawn again.
  void drawFrame(Affine designToFrame, Color background, const std::function<void()>& content);
  Pixels shot();                   // what was drawn, before it is shown
  bool savePng(const char* path);  // the same as a file
  void showFrame();

  bool drawsAgain() const { return rehearsals_ < kRehearsals; }  // as the frame lacked something

  // --- State; whoever changes it puts it back ---
  struct State {
    Affine transform;  // node to design points
    Color tint;        // colour and opacity that cascade
    Blend blend = Blend::Normal;
    bool grey = false;
  };
  State state;
  void pushClip(Rect box);  // in the node's coordinates, meets the clip in force
  void popClip();

  // --- Content ---
  void picture(const Picture& picture, Rect box);  // stretched to the box
  // The edges keep their shape; caps is the middle part, in points from the picture's lower left.
  void nineSlice(const Picture& picture, Rect box, Rect caps);
  void tiled(const Picture& picture, Rect box);
  void fill(Rect box, Color color);
  // A part of a texture, in its pixels, y down; without a texture only the colours. Vector art is
  // painted for the scale that it is seen at.
  void quad(Texture* texture, Rect region, Rect box, Color top, Color bottom, float scale = 1);
  // Points are in the node's coordinates; colours are multiplied by the tint.
  void triangles(Texture* texture, const std::vector<Vertex>& vertices,
                 const std::vector<int>& indices);

  // Draws content where the stencil is (or is not), above an alpha threshold of 0 to 1. Only the
  // part of the screen that the stencil covers costs more than the content itself.
  template <class DrawStencil, class DrawContent>
  void masked(DrawStencil stencil, DrawContent content, float threshold, bool inverted) {
    const PixelBox all = clips_.back();
    const PixelBox hole = drawMask(stencil);
    clips_.push_back(hole);
    beginLayer();
    content();
    mergeLayers(threshold, inverted);
    if (inverted)
      for (const PixelBox& beside : all.without(hole)) {
        clips_.back() = beside;
        content();
      }
    clips_.pop_back();
  }

  // Here and now, for texts that want to be crisp.
  float pixelsPerPoint() const;
  Vec2 onWholePixel(Vec2 point) const;  // the nearest place that falls on one

 private:
  void beginFrame(Affine designToFrame, Color background);
  bool lacksAny() const;
  bool isPainted(Texture& texture, float sharpness);
  void part(const Picture& picture, Rect from, Rect to, float scale = 1);
  Color shade(Color color) const;  // as it is seen under the current state
  Batch& join(Texture* texture, bool grey, const Rect& pixels);
  void flush();
  bool isSeen(const Rect& pixels);
  PixelBox drawMask(const std::function<void()>& stencil);
  void beginLayer();
  void mergeLayers(float threshold, bool inverted);

  std::unique_ptr<RenderTarget> screen_;
  bool oversize_;
  Size frame_;
  Affine toPixels_;
  std::vector<PixelBox> clips_;          // the last is in force, the first is all of the frame
  Batches batches_;                      // what waits to go out
  Paintings missing_;                    // in this frame
  size_t places_ = 0;                    // that were taken on pages before it
  static constexpr int kRehearsals = 3;  // somebody may want something new each time
  int rehearsals_ = 0;                   // that it may still take
  std::optional<Rect> drawn_;            // around all that is drawn, while a mask asks
};
