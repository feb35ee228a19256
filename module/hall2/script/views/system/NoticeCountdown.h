// For notices that end by themselves: the label counts down from nine, then `over` is called.
#pragma once

#include <functional>

#include "engine/draw/Label.h"

inline void countDownThenCall(Label& label, const std::function<void()>& over, int left = 9) {
  label.setText(std::to_string(left) + "秒");
  if (left == 0) return over();
  label.performWithDelay([&label, over, left] { countDownThenCall(label, over, left - 1); }, 1);
}
