// How many of something: a CountSlider in a layout, from 1 to the most there may be at once, with a
// button for each end.
//   chooseCount(part("Panel_count"), std::min(owned, 99), owned, [this](int count) { … });
#pragma once

#include <functional>

class Node;

// "changed" hears the count from the first one on. Without any there is nothing to choose, and it
// is 0.
void chooseCount(Node& slider, int most, int64_t total, std::function<void(int count)> changed,
                 int first = 1);
