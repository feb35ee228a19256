// Lets the player choose a number from 1 to `maxCount`, with the layout piece CountSlider. Its two
// buttons choose the lowest and the highest number.
//   chooseCount(part("Panel_count"), std::min(owned, 99), owned, [this](int count) { … });
#pragma once

#include <functional>

class Node;

// `changed` is called with each chosen number, and immediately with `initialCount`. If `maxCount`
// is 0, the number is 0 and can't be changed. `total` is only displayed.
void chooseCount(Node& slider, int maxCount, int64_t total, std::function<void(int count)> changed,
                 int initialCount = 1);
