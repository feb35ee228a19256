// Fish of the dragon's treasure pay in conches. Five of them let the player win those in a play:
// dice, reels, beads, a rising dragon.
#pragma once

#include "module/kelpora/script/bonus/BonusPrize.h"

constexpr std::string_view kDicePlay = "popupconchdice", kReelsPlay = "popupDragonKindPlay";

// `news` says what came with them, and how many conches he has by now. A list tells of the conches;
// then all of it flies to the counter.
std::shared_ptr<BonusPrize> winConches(Room& room, SeatRecord& seat, int64_t conches,
                                       const Value& news);
int64_t conchesOf(const Value& caught);
