// Lets the player choose a number from 1 to `maxCount`, with the layout piece CountSlider. Its two
// buttons choose the lowest and the highest number.
//   setUpCountSlider(part("Panel_count"), std::min(owned, 99), owned, [this](int count) { … });
#pragma once

#include <functional>

class Node;

// `onChanged` is called with each chosen number, and immediately with `initialCount`. If `maxCount`
// is 0, the number is 0 and can't be changed.
void setUpCountSlider(Node& panel, int maxCount, int64_t displayedTotal,
                      std::function<void(int count)> onChanged, int initialCount = 1);
