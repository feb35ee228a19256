// Characters from outline fonts. Measuring needs no renderer; drawing takes each character, painted
// once for a size in pixels, from pages shared by all texts.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Texture.h"

struct BitmapFont;

// A character on its page, white; the place is that of its upper left corner, from the pen, y up.
struct Glyph {
  Weak<Texture> page;  // null: nothing to see, a space
  Rect region;         // in pixels, y down
  Vec2 place;          // in pixels
};

// One font file. Advances are parts of the font size.
class Font {
 public:
  // Lines are placed alike for every font, so that a screen does not shift with the one installed.
  static constexpr float kLineHeight = 1.2f,
                         kBaseline = 0.23f;  // the baseline above the line's foot

  explicit Font(const std::string& file, int face = 0);
  ~Font();

  bool valid() const;
  float advance(char32_t character) const;
  // Good until the next call. The outline's width is in quarters of a pixel; 0 gives the filled
  // shape.
  const Glyph& glyph(char32_t character, int pixels, int outline = 0);
  // A line of text as the data of an SVG path; y goes down.
  std::string svgPath(std::u32string_view text, Vec2 pen, float size) const;

 private:
  struct Face;
  std::unique_ptr<Face> face_;
};

class Fonts {
 public:
  // "" is the program's own font: main.ttf of its resources, else a Chinese one of the system, and
  // without one it throws. A file that is not there gives the same.
  Font& get(std::string_view file = {});
  std::shared_ptr<const BitmapFont> bitmap(std::string_view fntFile);  // null when it is missing

 private:
  std::map<std::string, std::shared_ptr<Font>, std::less<>> fonts_;
  std::map<std::string, std::shared_ptr<const BitmapFont>, std::less<>> bitmaps_;
};

Fonts& fonts();
