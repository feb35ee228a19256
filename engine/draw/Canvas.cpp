#include "engine/draw/Canvas.h"

#include <SDL2/SDL_image.h>

#include <cmath>

#include "engine/core/Log.h"
#include "engine/draw/Picture.h"
#include "engine/draw/TextureAtlas.h"

namespace {

// Off screen everything is drawn larger and scaled down in the end, which gives smooth edges.
constexpr int kSupersampling = 2;

Pixels scaledDown(const SDL_Surface& large) {
  auto small = makePixels(large.w / kSupersampling, large.h / kSupersampling);
  auto* to = static_cast<uint32_t*>(small->pixels);
  // Adds two colour channels at a time. Each has enough bits for the sum of four pixels.
  const auto oddChannels = [](uint32_t pixel) { return pixel >> 8 & 0xff00ff; };
  const auto evenChannels = [](uint32_t pixel) { return pixel & 0xff00ff; };
  for (int y = 0, width = small->w, height = small->h; y < height; ++y) {
    auto* from = static_cast<const uint32_t*>(large.pixels) + y * 2 * large.w;
    for (int x = 0; x < width; ++x, from += 2) {
      const uint32_t a = from[0], b = from[1], c = from[large.w], d = from[large.w + 1];
      *to++ =
          ((oddChannels(a) + oddChannels(b) + oddChannels(c) + oddChannels(d) + 0x20002) >> 2 &
           0xff00ff)
              << 8 |
          ((evenChannels(a) + evenChannels(b) + evenChannels(c) + evenChannels(d) + 0x20002) >> 2 &
           0xff00ff);
    }
  }
  return small;
}

// False if there is nothing to draw: the size is 0, negative or not a number.
bool hasArea(const Rect& box) { return box.width > 0 && box.height > 0; }

Rect clippedBounds(const PixelBox& clip, const Rect& pixelBounds) {
  const Rect visibleBounds = pixelBounds.intersected(
      {float(clip.x), float(clip.y), float(clip.width), float(clip.height)});
  return hasArea(visibleBounds) ? visibleBounds : Rect{};
}

// Rasterizes an image again that is displayed larger than before. Until it is ready, the old pixels
// are used. Only a few at a time: after a window is enlarged, all visible images need a higher
// resolution.
void rasterizeLater(const Ref<Texture>& texture, float displayedResolution, float frameResolution) {
  constexpr size_t kMaxTasks = 4;
  static std::vector<std::weak_ptr<const RasterJobs>> runningTasks;
  std::erase_if(runningTasks, [](const auto& task) { return task.expired(); });
  const bool isEnlargedLongEnough = texture->trackEnlargement();
  const bool isPending = std::ranges::any_of(
      runningTasks, [&](const auto& task) { return task.lock()->has(*texture); });
  if (isPending || runningTasks.size() == kMaxTasks) return;
  if (!isEnlargedLongEnough) displayedResolution = std::min(displayedResolution, frameResolution);
  RasterJobs jobs;
  if (jobs.addIfNeeded(texture, displayedResolution))
    runningTasks.push_back(rasterizeInBackground(std::move(jobs)));
}

}  // namespace

Canvas::Canvas(SDL_Window* window, Size frameSize) : isSupersampled_(!window) {
  if (window) target_ = RenderTarget::ofWindow(window);
  resize(frameSize);
}

Canvas::~Canvas() = default;

void Canvas::resize(Size frameSize) {
  frameSize_ = frameSize;
  if (isSupersampled_) target_ = nullptr;  // a window's render target has the size of the window
}

// --- Frames ---

void Canvas::drawFrame(Affine designToFrame, Color background,
                       const std::function<void()>& drawContent) {
  for (remainingRedraws_ = kMaxRedraws;; --remainingRedraws_) {
    previousAddedPictureCount_ = textureAtlas().addedPictureCount();
    beginFrame(designToFrame, background);
    drawContent();
    flush();
    if (!needsRedraw()) return;
    std::exchange(missingImages_, {}).rasterizeNow();
  }
}

// Whether content must be drawn again: vector images were missing, or the texture atlas got new
// pictures. Changing an atlas page while a graphics card draws from it is slow.
bool Canvas::needsRedraw() const {
  return remainingRedraws_ > 0 &&
         (!missingImages_.empty() ||
          previousAddedPictureCount_ != textureAtlas().addedPictureCount());
}

void Canvas::beginFrame(Affine designToFrame, Color background) {
  if (!target_)  // created late, since frames off screen are seldom drawn
    target_ = RenderTarget::inMemory(int(frameSize_.width) * kSupersampling,
                                     int(frameSize_.height) * kSupersampling);
  const float scale = isSupersampled_ ? kSupersampling : 1;
  designToPixels_ = Affine{scale, 0, 0, scale} * designToFrame;
  clips_ = {target_->area()};
  state = {};
  batches_.beginFrame(clips_[0]);
  target_->beginFrame(background);
}

Pixels Canvas::screenshot() {
  auto pixels = target_->read(clips_[0]);
  return isSupersampled_ ? scaledDown(*pixels) : pixels;
}

bool Canvas::savePng(const char* path) {
  Pixels opaquePixels(SDL_ConvertSurfaceFormat(screenshot().get(), SDL_PIXELFORMAT_RGB24, 0),
                      SDL_FreeSurface);
  return opaquePixels && IMG_SavePNG(opaquePixels.get(), path) == 0;
}

void Canvas::showFrame() { target_->present(); }

// Content that is completely inside the clip can join a batch without one.
Batch& Canvas::batchFor(Texture* texture, bool isGrey, const Rect& pixelBounds) {
  const PixelBox& clip = clips_.back();
  const bool isInside = clippedBounds(clip, pixelBounds) == pixelBounds;
  return batches_.findOrAdd({Ref<Texture>(texture), isGrey && texture && !texture->isAtlasPage(),
                             state.blend, isInside ? target_->area() : clip},
                            pixelBounds);
}

void Canvas::flush() {
  if (!needsRedraw()) batches_.sendTo(*target_);
  batches_.clear();
}

// --- Clips and positions ---

void Canvas::pushClip(Rect box) {
  const Rect pixelBounds = hasArea(box) ? (designToPixels_ * state.transform).apply(box) : Rect{};
  const Rect visibleBounds = clippedBounds(clips_.back(), pixelBounds);
  const int left = int(std::lround(visibleBounds.x)), top = int(std::lround(visibleBounds.y));
  const int right = int(std::lround(visibleBounds.right())),
            bottom = int(std::lround(visibleBounds.top()));
  clips_.push_back({left, top, right - left, bottom - top});
}

void Canvas::popClip() { clips_.pop_back(); }

float Canvas::pixelsPerPoint() const { return (designToPixels_ * state.transform).scale(); }

Vec2 Canvas::movedToWholePixel(Vec2 point) const {
  auto toPixels = designToPixels_ * state.transform;
  if (toPixels.b != 0 || toPixels.c != 0 || toPixels.a == 0 || toPixels.d == 0)
    return point;  // rotated: none matches
  auto pixel = toPixels.apply(point);
  return {(std::round(pixel.x) - toPixels.tx) / toPixels.a,
          (std::round(pixel.y) - toPixels.ty) / toPixels.d};
}

// --- Content ---

Color Canvas::displayedColor(Color color) const {
  color = color * state.tint;
  if (state.isGrey) color.r = color.g = color.b = color.luminance();
  return color;
}

// Whether the content is inside the clip at least partly. If not, it isn't drawn. While a mask is
// drawn, also extends drawnMaskBounds_ by the content.
bool Canvas::extendMaskBoundsAndCheckVisible(const Rect& pixelBounds) {
  const PixelBox& clip = clips_.back();
  const bool isInClip = !clip.empty() && pixelBounds.x < float(clip.x + clip.width) &&
                        pixelBounds.right() > float(clip.x) &&
                        pixelBounds.y < float(clip.y + clip.height) &&
                        pixelBounds.top() > float(clip.y);
  if (isInClip && drawnMaskBounds_)
    drawnMaskBounds_ = drawnMaskBounds_->united(clippedBounds(clip, pixelBounds));
  return isInClip;
}

// Requests the pixels of a vector image if it needs new ones. Returns whether it can be drawn now.
// If it is only displayed larger than before, it may stay blurred for a moment, until a sharper one
// is ready. But off screen each frame that is drawn is saved.
bool Canvas::prepareTexture(Texture& texture, float displayedScale) {
  if (texture.higherResolutionIfNeeded(displayedScale) == 0) return true;
  const Ref<Texture> textureRef(&texture);
  if (texture.isRasterized() && !isSupersampled_) {
    rasterizeLater(textureRef, displayedScale, designToPixels_.scale());
    return true;
  }
  missingImages_.addIfNeeded(textureRef, displayedScale);
  return false;
}

void Canvas::drawQuad(Texture* texture, Rect region, Rect box, Color topColor, Color bottomColor,
                      float resolutionFactor) {
  const auto toPixels = designToPixels_ * state.transform;
  const float displayedScale = toPixels.scale() * resolutionFactor;
  const Rect pixelBounds = toPixels.apply(box);
  if (!hasArea(box) || !(displayedScale > 0) || !extendMaskBoundsAndCheckVisible(pixelBounds))
    return;
  if (texture && !prepareTexture(*texture, displayedScale)) return;
  Rect uvBox;
  const Texture::AtlasRegion* atlasRegion = nullptr;
  if (texture) {
    const auto [width, height] = texture->size();
    uvBox = {region.x / width, region.y / height, region.width / width, region.height / height};
    atlasRegion = textureAtlas().findOrAddRegion(*texture, uvBox, state.isGrey);
  }
  Batch& batch =
      batchFor(atlasRegion ? atlasRegion->page.get() : texture, state.isGrey, pixelBounds);
  const int firstVertex = int(batch.vertices.size());
  const auto displayedTop = displayedColor(topColor);
  const auto displayedBottom = topColor == bottomColor ? displayedTop : displayedColor(bottomColor);
  const auto cornerVertex = [&](float x, float y, Color color, float u, float v) {
    const auto point = toPixels.apply(Vec2{x, y});
    return Vertex{point, color, atlasRegion ? atlasRegion->toPage({u, v}) : Vec2{u, v}};
  };
  batch.vertices.insert(
      batch.vertices.end(),
      {cornerVertex(box.x, box.top(), displayedTop, uvBox.x, uvBox.y),
       cornerVertex(box.right(), box.top(), displayedTop, uvBox.right(), uvBox.y),
       cornerVertex(box.right(), box.y, displayedBottom, uvBox.right(), uvBox.top()),
       cornerVertex(box.x, box.y, displayedBottom, uvBox.x, uvBox.top())});
  batch.indices.insert(batch.indices.end(), {firstVertex, firstVertex + 1, firstVertex + 2,
                                             firstVertex, firstVertex + 2, firstVertex + 3});
}

void Canvas::fill(Rect box, Color color) { drawQuad(nullptr, {}, box, color, color); }

// Draws a part of a picture, in points from its lower left. Trimmed edges belong to the picture,
// but there is nothing to draw in them.
void Canvas::drawPictureArea(const Picture& picture, Rect pictureArea, Rect box,
                             float resolutionFactor) {
  auto region = picture.region;
  auto offset = picture.offset;
  auto visibleArea = pictureArea.intersected({offset.x, offset.y, region.width, region.height});
  if (visibleArea.empty() || box.empty()) return;
  const size_t previousMissingCount = missingImages_.count();
  float scaleX = box.width / pictureArea.width, scaleY = box.height / pictureArea.height;
  drawQuad(picture.texture.get(),
           {region.x + visibleArea.x - offset.x,
            region.y + region.height - (visibleArea.top() - offset.y), visibleArea.width,
            visibleArea.height},
           {box.x + (visibleArea.x - pictureArea.x) * scaleX,
            box.y + (visibleArea.y - pictureArea.y) * scaleY, visibleArea.width * scaleX,
            visibleArea.height * scaleY},
           {}, {}, resolutionFactor);
  if (picture.isPlaceholder && !picture.texture->isRasterized() &&
      missingImages_.count() > previousMissingCount)
    logError("missing picture: %s", picture.name.c_str());
}

void Canvas::drawPicture(const Picture& picture, Rect box) {
  const auto [width, height] = picture.size;
  drawPictureArea(picture, {0, 0, width, height}, box,
                  std::max(box.width / width, box.height / height));
}

void Canvas::drawNineSlice(const Picture& picture, Rect box, Rect middle) {
  struct Borders {
    float inPicture[4], inBox[4];
  };
  // If there isn't enough space, both edges shrink by the same factor. If there is nothing between
  // them, they fill the space. What is stretched between them needn't be rasterized larger.
  auto bordersOf = [](float pictureLength, float middleStart, float middleEnd, float boxStart,
                      float boxLength) {
    const bool hasMiddle = middleStart < middleEnd;
    if (!hasMiddle) middleStart = middleEnd = (middleStart + middleEnd) / 2;
    float endEdgeLength = pictureLength - middleEnd,
          scale = boxLength / std::max(middleStart + endEdgeLength, 1.f);
    if (hasMiddle) scale = std::min(1.f, scale);
    return Borders{{0, middleStart, middleEnd, pictureLength},
                   {boxStart, boxStart + middleStart * scale,
                    boxStart + boxLength - endEdgeLength * scale, boxStart + boxLength}};
  };
  auto xBorders = bordersOf(picture.size.width, middle.x, middle.right(), box.x, box.width);
  auto yBorders = bordersOf(picture.size.height, middle.y, middle.top(), box.y, box.height);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      drawPictureArea(picture,
                      {xBorders.inPicture[column], yBorders.inPicture[row],
                       xBorders.inPicture[column + 1] - xBorders.inPicture[column],
                       yBorders.inPicture[row + 1] - yBorders.inPicture[row]},
                      {xBorders.inBox[column], yBorders.inBox[row],
                       xBorders.inBox[column + 1] - xBorders.inBox[column],
                       yBorders.inBox[row + 1] - yBorders.inBox[row]});
}

// Starts at the upper left.
void Canvas::drawTiles(const Picture& picture, Rect box) {
  auto [width, height] = picture.size;
  if (picture.size.empty()) return;
  for (float top = box.top(); top > box.y; top -= height)
    for (float x = box.x; x < box.right(); x += width) {
      float visibleWidth = std::min(width, box.right() - x),
            visibleHeight = std::min(height, top - box.y);
      drawPictureArea(picture, {0, height - visibleHeight, visibleWidth, visibleHeight},
                      {x, top - visibleHeight, visibleWidth, visibleHeight});
    }
}

void Canvas::drawTriangles(Texture* texture, const std::vector<Vertex>& vertices,
                           const std::vector<int>& indices) {
  const auto toPixels = designToPixels_ * state.transform;
  const float displayedScale = toPixels.scale();
  if (indices.empty() || !(displayedScale > 0)) return;
  Vec2 lowCorner = toPixels.apply(vertices[0].position), highCorner = lowCorner;
  for (const auto& vertex : vertices) {
    const Vec2 pixel = toPixels.apply(vertex.position);
    if (!std::isfinite(pixel.x + pixel.y)) return;
    lowCorner = {std::min(lowCorner.x, pixel.x), std::min(lowCorner.y, pixel.y)};
    highCorner = {std::max(highCorner.x, pixel.x), std::max(highCorner.y, pixel.y)};
  }
  const Rect pixelBounds{lowCorner.x, lowCorner.y, highCorner.x - lowCorner.x,
                         highCorner.y - lowCorner.y};
  if (!extendMaskBoundsAndCheckVisible(pixelBounds)) return;
  if (texture && !prepareTexture(*texture, displayedScale)) return;
  const auto* atlasRegion =
      texture ? textureAtlas().findOrAddRegion(*texture, {0, 0, 1, 1}, state.isGrey) : nullptr;
  Batch& batch =
      batchFor(atlasRegion ? atlasRegion->page.get() : texture, state.isGrey, pixelBounds);
  const int firstVertex = int(batch.vertices.size());
  for (auto& [point, color, uv] : vertices)
    batch.vertices.push_back(
        {toPixels.apply(point), displayedColor(color), atlasRegion ? atlasRegion->toPage(uv) : uv});
  for (int index : indices) batch.indices.push_back(firstVertex + index);
}

// --- Layers: as large as the frame. Only masks need them. ---

void Canvas::beginLayer() {
  flush();
  target_->pushLayer();
}

// Draws the mask to a new layer, which stays there. Returns the area that it covers.
PixelBox Canvas::drawMaskLayer(const std::function<void()>& drawMask) {
  const auto previousMaskBounds = std::exchange(drawnMaskBounds_, Rect{});
  beginLayer();
  drawMask();
  const Rect box = *std::exchange(drawnMaskBounds_, previousMaskBounds);
  if (box.empty()) return {};
  const int left = int(std::floor(box.x)), top = int(std::floor(box.y));
  return clips_.back().intersected(
      {left, top, int(std::ceil(box.right())) - left, int(std::ceil(box.top())) - top});
}

void Canvas::mergeLayers(float alphaThreshold, bool isInverted) {
  flush();
  target_->mergeLayers(clips_.back(), alphaThreshold, isInverted);
}
