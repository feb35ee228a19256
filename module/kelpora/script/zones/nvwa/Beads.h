// The player's beads of the secret sea, in the order of kBeadIds. The pages of its window include
// this layout, which showBeads() fills:
//   Layout Panel_beads kelpora/res/zones/nvwa/Beads
// If a reply says that beads were used up, their number rises from this panel.
#pragma once

#include <array>

#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/ZoneLists.h"
#include "module/kelpora/script/zones/ZoneWindow.h"

Value beadIdList(size_t kindCount = kBeadIds.size());
std::array<int64_t, kSpiritBeadKindCount> spiritBeadCounts();  // how many the player has of each
int64_t ownedSpiritBeadTotal();

void showBeads(const Parts& page);
