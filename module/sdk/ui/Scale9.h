// The middle of a picture that is stretched while its edges keep their shape: as given, else the
// middle third.
#pragma once

#include "engine/draw/Picture.h"

inline Rect scale9(std::string_view picture, Rect capInsets = {}) {
  if (!capInsets.empty()) return capInsets;
  const auto [width, height] = pictures().get(picture)->size;
  return {width / 3, height / 3, width / 3, height / 3};
}
