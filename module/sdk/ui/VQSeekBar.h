// A slider for any range of values.
#pragma once

#include "engine/ui/Slider.h"

// Maps the slider's percentage linearly to a range and back: from 20 to 60, 25 percent is the
// value 30.
class VQSeekBar : public Slider {
 public:
  VQSeekBar(float minimum, float maximum) : minimum_(minimum), maximum_(maximum) {}

  float getValue() const { return minimum_ + (maximum_ - minimum_) * getPercent() / 100; }
  void setValue(float value) { setPercent(100 * (value - minimum_) / (maximum_ - minimum_)); }

 private:
  const float minimum_, maximum_;
};
