// A button that leads to a feature of the lobby, by the feature's key: "btnMail". The server
// decides whether it is there, it wears the feature's red dot and its animation, and a tap opens
// the feature.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"

void bindFeature(Node& button, std::string_view key);

// Buttons that stand together: a row, a column or any other order. Their places in the layout are
// the bar's slots, and those that can be seen take the first of them. "packed" hears how many there
// are.
struct BarButton {
  const char *name, *key;  // without a key it is always there
};
void bindBar(Node& bar, const std::vector<BarButton>& buttons,
             std::function<void(size_t shown)> packed = {});
