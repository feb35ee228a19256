// Everything that the server counts for a player: gold, diamonds, props and other values, by grow
// id. The lobby's handlers and the rooms use the same inventory.
#pragma once

#include <cstdint>
#include <map>
#include <string_view>

using Inventory = std::map<int, int64_t>;

// Returns the id with this name, such as "GOLD" or "EFT_Boss". An id without a name can be passed
// as a number: "1001630". 0 if there is no such name.
int idOf(std::string_view name);

// Adds to the count of an item. For items that are worn for a limited time, this is the number of
// seconds, and the count is the time at which they end. -9 means permanently.
void addItem(Inventory& inventory, int id, int64_t amount);
