// A text whose anchor point is the lower left corner. A text that doesn't fit ends with "…".
#pragma once

#include "engine/node/Label.h"

class VQLabel : public Label {
 public:
  struct Params {
    std::string_view text;
    float fontSize = 24;
    Color color;
    Align align = Align::Left;
    VerticalAlign valign = VerticalAlign::Center;
    Size viewSize;           // by default the size of the text; a height of 0 adapts to the lines
    bool singleLine = true;  // only used if viewSize has a width and a height
    float maxWidth = 0;      // a longer text is wrapped
  };
  explicit VQLabel(const Params& params);

  void setColor(Color color) { setTextColor(color); }
};
