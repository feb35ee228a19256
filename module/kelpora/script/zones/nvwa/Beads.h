// The beads of the secret sea, in the order of its window. Its pages have a
//   Layout Panel_beads kelpora/res/zones/nvwa/Beads
// with how many there are of each; what a reply has taken rises from it.
#pragma once

#include <array>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

// The last one, the holy bead, is made of the others.
inline constexpr std::array kBeads{Grow::Shui_LingZhu, Grow::Huo_LingZhu, Grow::Feng_LingZhu,
                                   Grow::Lei_LingZhu,  Grow::Tu_LingZhu,  Grow::Sheng_LingZhu};
inline constexpr size_t kSmallBeads = 5;

Value beadIds(size_t kinds = kBeads.size());
std::array<int64_t, kSmallBeads> smallBeads();  // that the player has
int64_t allSmallBeads();

void showBeads(const Parts& page);
