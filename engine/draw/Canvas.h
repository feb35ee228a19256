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

  // Calls 'drawContent' to draw a frame. If vector images must be rasterized for it, does this and
  // calls 'drawContent' again.
  void drawFrame(Affine designToFrame, Color background, const std::function<void()>& drawContent);
  Pixels screenshot();             // a picture of the frame, before showFrame()
  bool savePng(const char* path);  // saves the same to a file
  void showFrame();

  // True while 'drawContent' is called again for the same frame.
  bool isRedrawing() const { return remainingRedraws_ < kMaxRedraws; }

  // --- State: restore it after a change ---
  struct State {
    Affine transform;  // node to design points
    Color tint;        // colour and opacity that cascade
    Blend blend = Blend::Normal;
    bool isGrey = false;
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
  // Vector images are rasterized for the size at which they are displayed. 'resolutionFactor' only
  // affects this: it says how much the box enlarges them.
  void drawQuad(Texture* texture, Rect region, Rect box, Color topColor, Color bottomColor,
                float resolutionFactor = 1);
  // Points are in the node's coordinates; colours are multiplied by the tint.
  void drawTriangles(Texture* texture, const std::vector<Vertex>& vertices,
                     const std::vector<int>& indices);

  // Draws content where the mask is (or is not), above an alpha threshold of 0 to 1. Only the
  // part of the screen that the mask covers costs more than the content itself.
  template <class DrawMask, class DrawContent>
  void drawMasked(DrawMask drawMask, DrawContent drawContent, float alphaThreshold,
                  bool isInverted) {
    const PixelBox outerClip = clips_.back();
    const PixelBox maskBox = drawMaskLayer(drawMask);
    clips_.push_back(maskBox);
    beginLayer();
    drawContent();
    mergeLayers(alphaThreshold, isInverted);
    if (isInverted)
      for (const PixelBox& outside : outerClip.without(maskBox)) {
        clips_.back() = outside;
        drawContent();
      }
    clips_.pop_back();
  }

  // For sharp texts: these use the current transform.
  float pixelsPerPoint() const;
  Vec2 movedToWholePixel(Vec2 point) const;  // the nearest point that matches a pixel

 private:
  void beginFrame(Affine designToFrame, Color background);
  bool needsRedraw() const;
  bool prepareTexture(Texture& texture, float displayedScale);
  void drawPictureArea(const Picture& picture, Rect pictureArea, Rect box,
                       float resolutionFactor = 1);
  Color displayedColor(Color color) const;  // with the tint and grey of the current state
  Batch& batchFor(Texture* texture, bool isGrey, const Rect& pixelBounds);
  void flush();
  bool extendMaskBoundsAndCheckVisible(const Rect& pixelBounds);
  PixelBox drawMaskLayer(const std::function<void()>& drawMask);
  void beginLayer();
  void mergeLayers(float alphaThreshold, bool isInverted);

  std::unique_ptr<RenderTarget> target_;
  bool isSupersampled_;
  Size frameSize_;
  Affine designToPixels_;
  std::vector<PixelBox> clips_;  // the last is the current one, the first is the whole frame
  Batches batches_;              // not drawn yet
  RasterJobs missingImages_;     // vector images that this frame lacks
  size_t previousAddedPictureCount_ = 0;  // of the texture atlas
  static constexpr int kMaxRedraws = 3;   // 'drawContent' may need something new each time
  int remainingRedraws_ = 0;              // how often 'drawContent' may still be called again
  std::optional<Rect> drawnMaskBounds_;   // while a mask is drawn: the box around it
};

Canvas& screenCanvas();  // the canvas of the window, or off screen the one for saved frames
