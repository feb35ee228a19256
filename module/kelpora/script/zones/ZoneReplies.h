// What the server says of the special zones changes what the player owns and what their windows and
// panels show. A reply takes a line, whoever asked and whatever is open:
//   const bool news = Room::addHandlers({
//       storeReply("dragon_score_info"),  // the record is data().zones.get("dragon_score_info")
//       storeItemTotals("dragon_score_info")    // its counts are totals
//   });
// A refusal changes nothing. What a deal brings is booked with it: see ZoneView.h.
#pragma once

#include "module/kelpora/script/room/Room.h"

Room::Handler storeReply(std::string_view reply);
Room::Handler storeItemTotals(std::string_view reply, std::string_view ids = "growId",
                              std::string_view values = "growValue");

// --- What things cost, for deals; and tests for red dots and for the panel's glow ---
Value priceIn(int growId, int64_t count);  // of one kind
bool canAfford(const Value& price);        // items; nothing costs nothing
// The dearest of several things to be had for a score, {needCostScore, …} each. A single one does
// not count, nor do those that cost less than the first.
bool reachesDearest(const Value& offers, int score);
