// Whatever is counted for a player has a number: gold, items, levels, what is left of a buff. One
// table names them all, for client and stand-in server: game/res/grow-ids.tsv.
//   data().game.grow(growId("KVOR_ICE"))
#pragma once

#include <string_view>

int growId(std::string_view name);  // an unknown name throws
