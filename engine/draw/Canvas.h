// Draws the content of nodes: pictures, boxes and triangles, with the current transform, tint and
// clip.
#pragma once

#include <functional>
#include <optional>

#include "engine/draw/Batches.h"
#include "engine/draw/RasterJobs.h"

class Picture;

class Canvas {
 public:
  Canvas(SDL_Window* window, Size frame);  // without a window it draws into memory
  ~Canvas();
  void resize(Size frame);  // between frames

  // Calls 'content' to draw a frame. If vector images must be rasterized for it, does this and
  // calls 'content' again.
  void drawFrame(Affine designToFrame, Color background, const std::function<void()>& content);
  Pixels shot();                   // a picture of the frame, before showFrame()
  bool savePng(const char* path);  // saves the same to a file
  void showFrame();

  bool isRedrawing() const { return rehearsals_ < kRehearsals; }  // 'content' is called again

  // --- State: restore it after a change ---
  struct State {
    Affine transform;  // node to design points
    Color tint;        // colour and opacity that cascade
    Blend blend = Blend::Normal;
    bool grey = false;
  };
  State state;
  void pushClip(Rect box);  // in the node's coordinates; reduces the current clip
  void popClip();

  // --- Content ---
  void picture(const Picture& picture, Rect box);  // stretched to the box
  // The edges keep their shape; caps is the middle part, in points from the picture's lower left.
  void nineSlice(const Picture& picture, Rect box, Rect caps);
  void tiled(const Picture& picture, Rect box);
  void fill(Rect box, Color color);
  // A part of a texture, in its pixels, y down. Without a texture only the colours are drawn.
  // Vector images are rasterized for the size at which they are displayed.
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

  // For sharp texts: these use the current transform.
  float pixelsPerPoint() const;
  Vec2 onWholePixel(Vec2 point) const;  // the nearest point that matches a pixel

 private:
  void beginFrame(Affine designToFrame, Color background);
  bool lacksAny() const;
  bool isPainted(Texture& texture, float sharpness);
  void part(const Picture& picture, Rect from, Rect to, float scale = 1);
  Color shade(Color color) const;  // applies the tint and 'grey' of the current state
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
  std::vector<PixelBox> clips_;  // the last is the current one, the first is the whole frame
  Batches batches_;              // not drawn yet
  RasterJobs missing_;           // vector images that this frame lacks
  size_t places_ = 0;            // places used in the texture atlas before this frame
  static constexpr int kRehearsals = 3;  // 'content' may need something new each time
  int rehearsals_ = 0;                   // how often 'content' may still be called again
  std::optional<Rect> drawn_;            // while a mask is drawn: the box around it
};
