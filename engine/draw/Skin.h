// A picture that fills a box. If only a part of it stretches, its edges keep their size (nine-slice
// scaling).
#pragma once

#include <string_view>

#include "engine/draw/Canvas.h"
#include "engine/draw/Picture.h"

struct Skin {
  Ref<Picture> picture;
  Rect stretchedArea;  // the part that stretches, in points from the lower left; empty: all of it

  Skin() = default;
  Skin(std::string_view name, Rect stretchedArea = {});  // "" is no picture

  explicit operator bool() const { return bool(picture); }
  Size size() const { return picture ? picture->size : Size{}; }
  // Replaces a placeholder by one of this size, instead of stretching it. A placeholder displays
  // its name. If another text covers it, 'textlessPlaceholderName' is the name of one without text.
  void fitPlaceholder(Size size, std::string_view textlessPlaceholderName = {});
  void draw(Canvas& canvas, Rect box, std::string_view textlessPlaceholderName = {});
};
