// What is counted for a player: gold, diamonds, props, totals, each by its grow id. The lobby's
// answers and the room count in the same purse.
#pragma once

#include <cstdint>
#include <map>
#include <string_view>

using Counts = std::map<int, int64_t>;

int idOf(std::string_view name);  // of "GOLD" or "EFT_Boss"; 0 when nothing is called so

// So many more. What is worn for a while is counted by when it ends, or -9 for ever.
void add(Counts& purse, int id, int64_t more);
