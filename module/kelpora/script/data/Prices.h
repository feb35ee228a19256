// Prices of trades, and whether the player can pay them: for buttons, red dots and glowing panels.
#pragma once

#include "engine/core/Value.h"

Value priceIn(int growId, int64_t amount);  // in one kind of item
bool canAfford(const Value& price);         // a list of items; true if it is empty
// Whether the player's score is enough for the most expensive of several offers, {needCostScore, …}
// each. False if there is only one. Offers that cost less than the first are ignored.
bool canAffordMostExpensive(const Value& offers, int scoreId);
