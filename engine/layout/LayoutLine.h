// One line of a layout, split into the properties that every kind of node has.
//   Kind Name @x,y WxH picture.png "text" flag key=value
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Geometry.h"

// The message says what is wrong with a line, for the author of the layout.
class LayoutError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A position such as 40, middle, right-22 or top-40: a fraction of the available space (0 is the
// lower left), and points from there.
struct LayoutPosition {
  Vec2 fraction, offset;

  Vec2 in(Size availableSize) const {
    return {availableSize.width * fraction.x + offset.x,
            availableSize.height * fraction.y + offset.y};
  }
};

struct LayoutLine {
  explicit LayoutLine(std::string_view line);  // throws a LayoutError

  std::string kind, name, text;
  std::optional<LayoutPosition> position;
  Size size;
  std::vector<std::string> fileNames;  // of pictures, a font, an animation or an included layout
  // A flag is an attribute with the value "true".
  std::vector<std::pair<std::string, std::string>> attributes;

  std::string fileName(size_t index) const;           // "" if there is none
  std::string attribute(std::string_view key) const;  // "" if there is none
};

// "800x420"
std::optional<Size> readSize(std::string_view text);
// "40" or "40,20,40,0"; throws a LayoutError on anything else.
std::vector<float> readNumbers(std::string_view text);
