// Asks how many of something, from one to the most there may be.
//   askCount(*this, "兑换“金币”的次数", 20, [this](int count) { … });
#pragma once

#include <functional>
#include <string_view>

class Node;

// The box lies on the screen that asks, and goes with it.
void askCount(Node& screen, std::string_view title, int most, std::function<void(int count)> then);
