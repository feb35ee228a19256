// For windows that close by themselves: the label counts down from nine, then `done` is called.
#pragma once

#include <functional>

#include "engine/node/Label.h"

inline void countDownThenCall(Label& label, const std::function<void()>& done,
                              int secondsLeft = 9) {
  label.setText(std::to_string(secondsLeft) + "秒");
  if (secondsLeft == 0) return done();
  label.performWithDelay(
      [&label, done, secondsLeft] { countDownThenCall(label, done, secondsLeft - 1); }, 1);
}
