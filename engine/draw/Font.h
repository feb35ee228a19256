// Fonts and their characters, with FreeType. Measuring needs no renderer. For drawing, each
// character is rasterized once for each size in pixels, and stored in the texture atlas.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Texture.h"

struct BitmapFont;

// A white character in the texture atlas.
struct Glyph {
  Weak<Texture> atlasPage;  // null if there is nothing to draw, as for a space
  Rect region;              // in pixels, y down
  Vec2 upperLeftFromPen;    // in pixels, y up
};

// One font file.
class Font {
 public:
  // Fractions of the font size, the same for all fonts. So a screen doesn't depend on the installed
  // font.
  // Above the bottom of the line.
  static constexpr float kRelativeLineHeight = 1.2f, kRelativeBaseline = 0.23f;

  explicit Font(const std::string& file, int faceIndex = 0);
  ~Font();

  bool isValid() const;
  // The width of a character with the space around it, as a fraction of the font size.
  float relativeWidth(char32_t character) const;
  // The reference is valid until the next call. 'outlineQuarterPixels' is the width of an outline
  // in quarters of a pixel; 0 is only the filled shape.
  const Glyph& glyph(char32_t character, int fontPixels, int outlineQuarterPixels = 0);
  // The shape of a line of text, for the attribute "d" of an SVG path; y goes down.
  std::string svgPathData(std::u32string_view text, Vec2 baselineStart, float fontSize) const;

 private:
  struct Face;
  std::unique_ptr<Face> face_;
};

class Fonts {
 public:
  // For "" or a missing file, returns the default font: main.ttf in the resources, otherwise a
  // Chinese font of the system. Throws if there is neither.
  Font& get(std::string_view file = {});
  // Null when it is missing.
  std::shared_ptr<const BitmapFont> bitmapFont(std::string_view fntFile);

 private:
  std::map<std::string, std::shared_ptr<Font>, std::less<>> fonts_;
  std::map<std::string, std::shared_ptr<const BitmapFont>, std::less<>> bitmapFonts_;
};

Fonts& fonts();
