// A text that stands on its lower left corner and ends in "…" where it does not fit.
#pragma once

#include "engine/draw/Label.h"

class VQLabel : public Label {
 public:
  struct Params {
    std::string_view text;
    float fontSize = 24;
    Color color;
    Align align = Align::Left;
    VerticalAlign valign = VerticalAlign::Center;
    Size viewSize;           // none: as large as the text; without a height as high as its lines
    bool singleLine = true;  // where both sides of the size are given
    float maxWidth = 0;      // a longer text breaks there
  };
  explicit VQLabel(const Params& params);

  void setColor(Color color) { setTextColor(color); }
};
