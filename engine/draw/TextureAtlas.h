// Characters and small pictures share pages: neighbours on the screen, each from a file of its own,
// then go out together. Pictures join a page when they are first drawn, and again when vector art
// is needed finer. The oldest page makes room for a new one, and what is still shown of it joins
// that.
#pragma once

#include <deque>

#include "engine/draw/Texture.h"

class TextureAtlas {
 public:
  static constexpr int kWidth = 2048, kHeight = 1024;
  static constexpr size_t kMost = 4;
  static constexpr double kSeconds = 10;  // that each stays: a large screen gets more, if needed

  struct Place {
    Ref<Texture> page;
    int x, y;
  };
  Place take(int width, int height);            // for so many pixels, at most a page
  size_t countTaken() const { return taken_; }  // such places, ever
  void turn() { y_ = kHeight; }                 // what comes next begins a page

  // Where a region of the texture, in parts of it, lies on a page; null when it is too large for
  // one. Grey ones have a place of their own there, so a grey icon of a large sheet is only that.
  const Texture::AtlasRegion* findSpot(Texture& texture, const Rect& region, bool grey);

 private:
  struct Page {
    Ref<Texture> texture;
    double since;
  };

  Texture::AtlasRegion add(const Pixels& pixels, int x, int y, int width, int height, bool grey);

  std::deque<Page> pages_;
  int x_ = 0, y_ = 0, rowHeight_ = 0;  // where the newest is free
  size_t taken_ = 0;
};

TextureAtlas& textureAtlas();
