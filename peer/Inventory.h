// What is counted for a player: gold, diamonds, props, totals, each by its grow id. The lobby's
// answers and the room count in the same purse.
#pragma once

#include <cstdint>
#include <map>
#include <string_view>

using Inventory = std::map<int, int64_t>;

// Of "GOLD" or "EFT_Boss", or of "1001630", which has no name; 0 when nothing is called so.
int idOf(std::string_view name);

// So many more. What is worn for a while is counted by when it ends, or -9 for ever.
void addItem(Inventory& purse, int id, int64_t more);
