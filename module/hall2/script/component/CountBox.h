// Asks the player for a number from 1 to `maxCount`.
//   askCount(*this, "兑换“金币”的次数", 20, [this](int count) { … });
#pragma once

#include <functional>
#include <string_view>

class Node;

// The box is a child of `screen` and closes with it.
void askCount(Node& screen, std::string_view title, int maxCount,
              std::function<void(int count)> onConfirmed);
