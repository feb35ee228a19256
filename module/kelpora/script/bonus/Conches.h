// Conches are the currency of the dragon's treasure: fish there pay conches, not coins. Five kinds
// of fish start a bonus game for them: dice, reels, beads or a rising dragon.
#pragma once

#include "module/kelpora/script/bonus/BonusPrize.h"

constexpr std::string_view kDicePopup = "popupconchdice", kReelsPopup = "popupDragonKindPlay";

// Creates a prize of conches. `message` is the server's message, with the other won items and the
// new total of conches. A list shows the conches, then everything flies to their counter.
std::shared_ptr<BonusPrize> makeConchPrize(Room& room, SeatRecord& seat, int64_t conches,
                                           const Value& message);
int64_t conchesWonIn(const Value& message);
