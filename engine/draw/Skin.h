// A picture that fills a box. With caps, its edges aren't stretched (nine-slice scaling).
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
  // Replaces a placeholder by one of this size, instead of stretching it. A placeholder displays
  // its name. If another text covers it, 'blank' is the name of one without text.
  void fitPlaceholder(Size size, std::string_view blank = {});
  void draw(Canvas& canvas, Rect box, std::string_view blank = {});
};
