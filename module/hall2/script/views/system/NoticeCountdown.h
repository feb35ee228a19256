// For notices that end by themselves: the label counts down from nine, then `done` is called.
#pragma once

#include <functional>

#include "engine/draw/Label.h"

inline void countDownThenCall(Label& label, const std::function<void()>& done, int seconds = 9) {
  label.setText(std::to_string(seconds) + "秒");
  if (seconds == 0) return done();
  label.performWithDelay([&label, done, seconds] { countDownThenCall(label, done, seconds - 1); },
                         1);
}
