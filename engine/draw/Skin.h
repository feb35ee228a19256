// A picture that fills a box. With caps its edges keep their shape.
#pragma once

#include <string_view>

#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"

struct Skin {
  Ref<Picture> picture;
  Rect caps;  // the part that stretches, in points from the lower left; empty: all of it

  Skin() = default;
  Skin(std::string_view name, Rect caps = {});  // "" is no picture

  explicit operator bool() const { return bool(picture); }
  Size size() const { return picture ? picture->size : Size{}; }
  // A stand-in is made to measure, not stretched. When something is written over it, it must not
  // write its own name: it becomes the blank one.
  void fit(Size size, std::string_view blank = {});
  void draw(Canvas& canvas, Rect box, std::string_view blank = {});
};
