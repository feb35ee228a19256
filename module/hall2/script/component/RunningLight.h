// The animation of a prize draw. A light runs over the prizes, a few times round, and stops at the
// one that was won. That one blinks and stays lit. Then the other won prizes do the same.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "module/hall2/script/component/HeldPrizes.h"

struct LightRun {
  struct Light {
    Value prize;  // its number
    Node* node;   // visible while the prize is lit
  };
  std::vector<Light> lights;
  Value won;  // the number of the won prize, or a list of them in the order of the draws
  HeldPrizes prizes = {};
  std::function<void(size_t draw)> reached = {};  // called when the prize of this draw is lit
  std::function<void()> ended = {};
  double stepSeconds = 0.1;  // how long each prize is lit, in seconds
  // The same if the speed changes. `passed` and `remaining` count the prizes before and after this
  // one.
  std::function<double(size_t passed, size_t remaining)> pace = {};
  std::pair<int, int> laps = {2, 3};  // how many times round, at least and at most
};

// Returns the duration in seconds. If no light has the won prize, the animation ends immediately.
double runLight(Node& screen, const LightRun& run);
