// Bitmap fonts: their characters are parts of pictures.
#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "engine/draw/Picture.h"

struct BitmapFont {
  struct Character {
    Ref<Picture> page;
    Rect region;  // of the page, in pixels, y down
    Vec2 offset;  // of its upper left corner, from that of the line, y down
    float advanceWidth = 0;
  };
  std::map<char32_t, Character> characters;
  float lineHeight = 0;

  // Returns null if the file or its picture is missing, or if the file is invalid. Only the latter
  // is logged.
  static std::shared_ptr<const BitmapFont> load(std::string_view fntFile);
  // For a picture that contains characters of equal size, in the order of their codes.
  static std::shared_ptr<const BitmapFont> cutFromPicture(std::string_view pictureName,
                                                          Size cellSize, char firstCharacter);
};
