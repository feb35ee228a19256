// How a draw is shown: a light runs over the prizes, a few times round and then as far as the one
// that was won. That one blinks and stays lit, and so do the others that were won with it.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "module/hall2/script/component/HeldPrizes.h"

struct LightRun {
  struct Light {
    Value prize;  // its number
    Node* node;   // shown while it is lit
  };
  std::vector<Light> lights;
  Value won;  // the numbers of the prizes in the order in which they were drawn, or only one
  HeldPrizes prizes = {};
  std::function<void(size_t draw)> reached = {};  // that one of them stands now
  std::function<void()> then = {};
  double step = 0.1;  // how long each is lit on the way
  // The same where the light does not keep its pace; "past" and "left" count the others.
  std::function<double(size_t past, size_t left)> pace = {};
  std::pair<int, int> laps = {2, 3};  // at least and at most
};

// Tells how long it takes. Without a prize that it knows, the light is over at once.
double runLight(Node& screen, const LightRun& run);
