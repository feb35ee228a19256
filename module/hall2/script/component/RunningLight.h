// The animation of a prize draw. A light runs over the prizes, a few times round, and stops at the
// one that was won. That one blinks and stays lit. Then the other won prizes also blink and stay
// lit.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "module/hall2/script/component/HeldBackPrizes.h"

struct LightRun {
  struct Light {
    Value prizeId;
    Node* node;  // visible while the prize is lit
  };
  std::vector<Light> lights;
  // The id of the won prize, or a list of ids in the order of the draws.
  Value wonPrizeIds;
  HeldBackPrizes heldBackPrizes = {};
  // Called when the prize of this draw is lit.
  std::function<void(size_t drawIndex)> onPrizeLit = {};
  std::function<void()> onEnded = {};
  double stepSeconds = 0.1;  // how long each prize is lit, in seconds
  // The same if the speed changes. `passedCount` and `remainingCount` count the prizes before and
  // after this one.
  std::function<double(size_t passedCount, size_t remainingCount)> calculateStepSeconds = {};
  std::pair<int, int> minAndMaxLaps = {2, 3};  // how many times round, at least and at most
};

// Returns the duration in seconds. If no light has the won prize, the animation ends immediately.
double runLight(Node& screen, const LightRun& run);
