// Fonts and their characters, with FreeType. Measuring needs no renderer. For drawing, each
// character is rasterized once for each size in pixels, and stored in the texture atlas.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Texture.h"

struct BitmapFont;

// A white character in the texture atlas. 'offset' is its upper left corner, relative to the pen, y
// up.
struct Glyph {
  Weak<Texture> page;  // null if there is nothing to draw, as for a space
  Rect region;         // in pixels, y down
  Vec2 offset;         // in pixels
};

// One font file. Advances are fractions of the font size.
class Font {
 public:
  // Fractions of the font size, the same for all fonts. So a screen doesn't depend on the installed
  // font.
  static constexpr float kLineHeight = 1.2f, kBaseline = 0.23f;  // above the bottom of the line

  explicit Font(const std::string& file, int faceIndex = 0);
  ~Font();

  bool valid() const;
  float relativeAdvance(char32_t character) const;
  // The reference is valid until the next call. 'outlineQuarterPixels' is the width of an outline
  // in quarters of a pixel; 0 is only the filled shape.
  const Glyph& glyph(char32_t character, int pixelSize, int outlineQuarterPixels = 0);
  // A line of text as the data of an SVG path; y goes down.
  std::string svgPath(std::u32string_view text, Vec2 pen, float size) const;

 private:
  struct Face;
  std::unique_ptr<Face> face_;
};

class Fonts {
 public:
  // For "" or a missing file, returns the default font: main.ttf in the resources, otherwise a
  // Chinese font of the system. Throws if there is neither.
  Font& get(std::string_view file = {});
  std::shared_ptr<const BitmapFont> bitmap(std::string_view fntFile);  // null when it is missing

 private:
  std::map<std::string, std::shared_ptr<Font>, std::less<>> fonts_;
  std::map<std::string, std::shared_ptr<const BitmapFont>, std::less<>> bitmaps_;
};

Fonts& fonts();
