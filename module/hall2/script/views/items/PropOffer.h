// Sells the props of the fishing game for diamonds: in the backpack, and in the window of an item.
#pragma once

#include "engine/core/Value.h"

class Node;

// The first goods in the shop that contain this item, or null.
Value findPropOffer(int itemId);
// Asks the player before he pays. If he has too few diamonds, the shop opens.
void askToBuyProp(const Node& screen, const Value& goods);
