// A button that opens a feature of the lobby. The key names the feature: "btnMail". The server
// decides whether the button is visible. The button also shows the feature's red dot and its
// animation.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/node/Node.h"

void bindFeature(Node& button, std::string_view key);

// A week or half-month card, which the first-charge button offers instead of its pack.
struct PeriodCard {
  const char *caption, *windowName, *animation;
};
const PeriodCard* periodCardOnOffer();  // null if the button offers the pack

// Arranges several buttons without gaps. Their positions in the layout are the slots, and the
// visible buttons take the first slots. `onArranged` is called with the number of visible buttons.
struct BarButton {
  const char *nodeName, *featureKey;  // if the key is "", the button is always visible
};
void bindBar(Node& bar, const std::vector<BarButton>& buttons,
             std::function<void(size_t visibleCount)> onArranged = {});
