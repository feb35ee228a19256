// Who catches most, and what each place gets. The layout has the pieces of Activity/Ranks.layout.
#pragma once

#include "module/hall2/script/views/ActiveViews/ActivityPage.h"

// A row for each place, taken or not, up to "length": that of the player who holds it, as the
// server sends him ({rank, playerId, nick, credits}), or of a free place with the score it takes.
// What a place gets is in "awards": {rankMin, rankMax, growId, growValue}.
Value placesOf(const Value& players, const Value& awards, int64_t length, int64_t freeScore = 0);
int64_t lastPlace(const Value& awards);  // that gets something

void showPlaces(const Parts& page, const Value& places);
std::string ownPlace(const Value& players);  // 3, 未上榜
