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
  Canvas(SDL_Window* window, Size frameSize);  // without a window it draws into memory
  ~Canvas();
  void resize(Size frameSize);  // between frames

  // Calls 'content' to draw a frame. If vector images must be rasterized for it, does this and
  // calls 'content' again.
  void drawFrame(Affine designToFrame, Color background, const std::function<void()>& content);
  Pixels screenshot();             // a picture of the frame, before showFrame()
  bool savePng(const char* path);  // saves the same to a file
  void showFrame();

  bool isRedrawing() const { return remainingRedraws_ < kMaxRedraws; }  // 'content' is called again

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
  void drawPicture(const Picture& picture, Rect box);  // stretched to the box
  // The edges keep their shape; 'middle' is between them, in points from the picture's lower left.
  void drawNineSlice(const Picture& picture, Rect box, Rect middle);
  void drawTiles(const Picture& picture, Rect box);
  void fill(Rect box, Color color);
  // A part of a texture, in its pixels, y down. Without a texture only the colours are drawn.
  // Vector images are rasterized for the size at which they are displayed.
  void drawQuad(Texture* texture, Rect region, Rect box, Color top, Color bottom,
                float imageScale = 1);
  // Points are in the node's coordinates; colours are multiplied by the tint.
  void drawTriangles(Texture* texture, const std::vector<Vertex>& vertices,
                     const std::vector<int>& indices);

  // Draws content where the stencil is (or is not), above an alpha threshold of 0 to 1. Only the
  // part of the screen that the stencil covers costs more than the content itself.
  template <class DrawStencil, class DrawContent>
  void drawMasked(DrawStencil stencil, DrawContent content, float threshold, bool isInverted) {
    const PixelBox outerClip = clips_.back();
    const PixelBox stencilBox = drawMask(stencil);
    clips_.push_back(stencilBox);
    beginLayer();
    content();
    mergeLayers(threshold, isInverted);
    if (isInverted)
      for (const PixelBox& outside : outerClip.without(stencilBox)) {
        clips_.back() = outside;
        content();
      }
    clips_.pop_back();
  }

  // For sharp texts: these use the current transform.
  float pixelsPerPoint() const;
  Vec2 onWholePixel(Vec2 point) const;  // the nearest point that matches a pixel

 private:
  void beginFrame(Affine designToFrame, Color background);
  bool needsRedraw() const;
  bool isReady(Texture& texture, float displayedScale);
  void drawPart(const Picture& picture, Rect from, Rect to, float imageScale = 1);
  Color shade(Color color) const;  // applies the tint and 'grey' of the current state
  Batch& batchFor(Texture* texture, bool grey, const Rect& pixelBounds);
  void flush();
  bool isVisible(const Rect& pixelBounds);
  PixelBox drawMask(const std::function<void()>& stencil);
  void beginLayer();
  void mergeLayers(float threshold, bool isInverted);

  std::unique_ptr<RenderTarget> screen_;
  bool isSupersampled_;
  Size frameSize_;
  Affine toPixels_;
  std::vector<PixelBox> clips_;   // the last is the current one, the first is the whole frame
  Batches batches_;               // not drawn yet
  RasterJobs missingImages_;      // vector images that this frame lacks
  size_t atlasReservations_ = 0;  // places used in the texture atlas before this frame
  static constexpr int kMaxRedraws = 3;  // 'content' may need something new each time
  int remainingRedraws_ = 0;             // how often 'content' may still be called again
  std::optional<Rect> maskBox_;          // while a mask is drawn: the box around it
};
