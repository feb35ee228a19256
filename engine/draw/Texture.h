// The pixels of pictures: from a file, or from a vector image that is rasterized for the displayed
// size. The renderer gets a copy when it first draws the texture. If the pixels can be loaded or
// rasterized again, only that copy is kept, and the number of such copies is limited.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;

using Pixels = std::shared_ptr<SDL_Surface>;  // ARGB, 32 bits a pixel

Pixels makePixels(int width, int height);  // transparent
uint32_t* rowOf(const Pixels& pixels, int y);
uint32_t greyPixel(uint32_t pixel);

class Texture : public Object {
 public:
  explicit Texture(Pixels pixels, std::function<Pixels()> reload = {});
  Texture(std::string svg, Size size);

  Size size() const { return size_; }  // in pixels; for a vector image the size that it states

  bool isVector() const { return !svg_.empty(); }
  const std::string& svg() const { return svg_; }
  // The resolution that a vector image needs, in pixels per point of size(). 'displayedResolution'
  // is how many pixels of the screen one point covers. Returns 0 if the current pixels are good
  // enough.
  float higherResolutionIfNeeded(float displayedResolution) const;
  // Call this in each frame that displays the image larger than it was rasterized. Returns true
  // after some time.
  bool trackEnlargement();
  void setRasterizedPixels(Pixels pixels, float resolution);
  bool isRasterized() const { return pixels_ || rendererCopy_; }

  Texture& selfOrGreyCopy(bool isGrey);  // this texture, or a grey copy of it
  const Pixels& pixels() const;          // null if a vector image isn't rasterized yet
  // The size of pixels(). For a vector image, it depends on the resolution.
  Size sizeInPixels() const { return sizeInPixels_; }
  SDL_Texture* rendererCopy(const std::shared_ptr<SDL_Renderer>& renderer);

  // Copies pixels to this texture, which makes it a page of the texture atlas. selfOrGreyCopy() has
  // no grey copy of a page: characters are white, and pictures have a separate grey version there.
  void write(const Pixels& newPixels, int x, int y);
  bool isAtlasPage() const { return isAtlasPage_; }

  // Where parts of this texture are in the texture atlas. The TextureAtlas keeps this list.
  struct AtlasRegion {
    Weak<Texture> page;
    Vec2 uvScale, uvOffset;  // convert coordinates (0 to 1) of the texture to those of the page
    Rect textureRegion;      // 0 to 1 of the texture
    bool isGrey = false;

    Vec2 toPage(Vec2 uv) const {
      return {uv.x * uvScale.x + uvOffset.x, uv.y * uvScale.y + uvOffset.y};
    }
  };
  std::vector<AtlasRegion> atlasRegions;

 private:
  void deleteOldRendererCopies();

  mutable Pixels pixels_;
  std::function<Pixels()> reload_;
  std::string svg_;
  Size size_, sizeInPixels_;
  float resolution_ = 0;
  double enlargedSince_ = 0, lastEnlargedAt_ = 0;
  bool isAtlasPage_ = false;
  int filledRowCount_ = 0;  // rows of a page that are in use, from the top
  Ref<Texture> greyCopy_;
  std::weak_ptr<SDL_Renderer> renderer_;  // that has the copy
  std::shared_ptr<SDL_Texture> rendererCopy_;
  double lastDrawnAt_ = 0;
};
