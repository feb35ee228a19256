// What pictures are cut from: pixels of a file, or vector art that is painted as sharp as it is
// shown. The renderer gets its own copy when it first draws from it.
#pragma once

#include <memory>
#include <string>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;

using Pixels = std::shared_ptr<SDL_Surface>;  // ARGB, 32 bits a pixel

Pixels makePixels(int width, int height);  // transparent

class Texture : public Object {
 public:
  explicit Texture(Pixels pixels);
  Texture(std::string svg, Size size);

  Size size() const { return size_; }  // in pixels; vector art is painted finer where it must be

  bool isVector() const { return !svg_.empty(); }
  const std::string& svg() const { return svg_; }
  // How fine vector art has to be painted for that sharpness; 0 when what there is will do.
  float finenessFor(float sharpness) const;
  void setPainted(Pixels pixels, float fineness);

  // As it is to be drawn. Sharpness: how many pixels of the screen one of size() covers.
  Texture& look(float sharpness, bool grey);
  const Pixels& pixels() const { return pixels_; }
  SDL_Texture* on(const std::shared_ptr<SDL_Renderer>& renderer);

  // Characters join their page one by one. Such a texture is white all over, also in grey.
  void changed(int x, int y, int width, int height);

 private:
  Pixels pixels_;
  std::string svg_;
  Size size_;
  float fineness_ = 0;
  bool white_ = false;
  Ref<Texture> grey_;
  std::weak_ptr<SDL_Renderer> renderer_;  // that has the copy
  std::shared_ptr<SDL_Texture> copy_;
};
