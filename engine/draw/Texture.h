// What pictures are cut from: pixels of a file, or vector art that is painted as sharp as it is
// shown. The renderer gets its own copy when it first draws from it, and then has the only one of
// what can be read or painted again. Of those copies, too, only so many stay.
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
  explicit Texture(Pixels pixels, std::function<Pixels()> again = {});  // again: reads them anew
  Texture(std::string svg, Size size);

  Size size() const { return size_; }  // in pixels; vector art is painted finer where it must be

  bool isVector() const { return !svg_.empty(); }
  const std::string& svg() const { return svg_; }
  // How fine vector art has to be painted for a sharpness, that is for so many pixels of the screen
  // that one of size() covers; 0 when what there is will do.
  float finenessFor(float sharpness) const;
  // Asked in each frame that shows it larger than it was painted for.
  bool staysLarger();
  void setPainted(Pixels pixels, float fineness);
  bool isPainted() const { return pixels_ || copy_; }

  Texture& look(bool grey);                // as it is to be drawn
  const Pixels& pixels() const;            // null before vector art is painted
  Size extent() const { return extent_; }  // of the pixels
  SDL_Texture* on(const std::shared_ptr<SDL_Renderer>& renderer);

  // A page that others join one by one. It has no grey look: characters are white, and pictures
  // have a grey twin there.
  void put(const Pixels& part, int x, int y);
  bool isPage() const { return page_; }

  // Where parts of it lie on shared pages; kept here for those who draw.
  struct AtlasRegion {
    Weak<Texture> page;
    Vec2 scale, shift;  // from parts of the texture to parts of the page
    Rect region;
    bool grey = false;

    Vec2 place(Vec2 uv) const { return {uv.x * scale.x + shift.x, uv.y * scale.y + shift.y}; }
  };
  std::vector<AtlasRegion> spots;

 private:
  void makeRoom();

  mutable Pixels pixels_;
  std::function<Pixels()> again_;
  std::string svg_;
  Size size_, extent_;
  float fineness_ = 0;
  double largerSince_ = 0, largerLast_ = 0;
  bool page_ = false;
  int filled_ = 0;  // rows of a page, from the top
  Ref<Texture> grey_;
  std::weak_ptr<SDL_Renderer> renderer_;  // that has the copy
  std::shared_ptr<SDL_Texture> copy_;
  double drawn_ = 0;  // when it last was
};
