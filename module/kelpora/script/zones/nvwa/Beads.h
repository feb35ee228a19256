// The beads of the secret sea, in the order in which its window shows them. Its pages include this
// layout, which showBeads() fills with the player's beads:
//   Layout Panel_beads kelpora/res/zones/nvwa/Beads
// If a reply says that beads were used up, their number rises from this panel.
#pragma once

#include <array>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

// The item ids. The first five are the spirit beads, the last is the holy bead, which is made from
// them.
inline constexpr std::array kBeadIds{Grow::Shui_LingZhu, Grow::Huo_LingZhu, Grow::Feng_LingZhu,
                                     Grow::Lei_LingZhu,  Grow::Tu_LingZhu,  Grow::Sheng_LingZhu};
inline constexpr size_t kSpiritBeadKindCount = 5;

Value beadIdList(size_t kindCount = kBeadIds.size());
std::array<int64_t, kSpiritBeadKindCount> spiritBeadCounts();  // how many the player has of each
int64_t ownedSpiritBeadTotal();

void showBeads(const Parts& page);
