// Returns the part of a picture that is stretched in 9-slice scaling, while the edges keep their
// shape. `capInsets` is this part itself, not its distance from the edges; by default it is the
// middle third.
#pragma once

#include "engine/draw/Picture.h"

inline Rect stretchedArea(std::string_view picture, Rect capInsets = {}) {
  if (!capInsets.empty()) return capInsets;
  const auto [width, height] = pictures().get(picture)->size;
  return {width / 3, height / 3, width / 3, height / 3};
}
