// Characters that are parts of pictures.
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
    float advance = 0;
  };
  std::map<char32_t, Character> characters;
  float lineHeight = 0;

  // Null when the file is not there or its picture is missing; an unreadable one is logged.
  static std::shared_ptr<const BitmapFont> load(std::string_view fntFile);
  static std::shared_ptr<const BitmapFont> cut(std::string_view picture, Size cell, char first);
};
