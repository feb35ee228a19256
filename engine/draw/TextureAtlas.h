// The texture atlas: characters and small pictures share large textures, called pages. So pictures
// from different files can be drawn in one call. A picture is added when it is first drawn, and
// again if a vector image needs a higher resolution. When space is needed, the oldest page is
// deleted; its pictures are added again if they are still displayed.
#pragma once

#include <deque>

#include "engine/draw/Texture.h"

class TextureAtlas {
 public:
  static constexpr int kPageWidth = 2048, kPageHeight = 1024;
  // When there are kMaxPages pages, the oldest one is deleted for a new one. But it is kept for at
  // least kMinPageSeconds, so a large screen can get more pages.
  static constexpr size_t kMaxPages = 4;
  static constexpr double kMinPageSeconds = 10;

  struct PagePosition {
    Ref<Texture> page;
    int x, y;
  };
  PagePosition reserveSpace(int width, int height);  // for so many pixels, at most a page
  // How many pictures and characters have been added since the start, including deleted ones.
  size_t addedPictureCount() const { return addedPictureCount_; }
  void startNewPage() { freeY_ = kPageHeight; }  // the next picture begins a new page

  // Returns where a region of the texture (0 to 1) is in the atlas, and adds it if necessary. Null
  // if it is too large. Grey versions are added separately, and only the region that is needed.
  const Texture::AtlasRegion* findOrAddRegion(Texture& texture, const Rect& region, bool isGrey);

 private:
  struct Page {
    Ref<Texture> texture;
    double createdAt;
  };

  Texture::AtlasRegion add(const Pixels& pixels, int x, int y, int width, int height, bool isGrey);

  std::deque<Page> pages_;
  int freeX_ = 0, freeY_ = 0, rowHeight_ = 0;  // the free space on the newest page
  size_t addedPictureCount_ = 0;
};

TextureAtlas& textureAtlas();
