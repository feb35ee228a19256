// Who catches most, and what each place gets: {rank, playerId, nick, credits} a player, some with
// their vip, and an award for some places, {rankMin, rankMax, growId, growValue}.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "module/public/script/mvc/Parts.h"

struct Place {
  int64_t number;
  Value holder;  // null: it is free
};
// From the first to the last that counts, or to the last player's without that. Some share one.
std::vector<Place> boardOf(const Value& players, int64_t last = 0);
const Value& awardOf(const Value& awards, int64_t place);
// That gets something, within reason: a last award is often for everybody else, and a million rows
// would take all the memory.
int64_t lastPlace(const Value& awards);
std::string ownPlace(const Value& players);  // 3, 未上榜
// The server decides whether boards say how players call themselves.
std::string nameOf(const Value& player);

// A row for each player on the board, and for each free place that gets something, with the score
// it takes. The layout that shows them has the pieces of Activity/Ranks.layout.
Value placesOf(const Value& players, const Value& awards = {}, int64_t last = 0,
               int64_t freeScore = 0);
void showPlaces(const Parts& page, const Value& places);
// The first three have a medal, and a row of its colour.
void showPlace(const Row& row, int64_t place);
