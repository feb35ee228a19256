// The leaderboards of activities. A player is {rank, playerId, nick, credits}, sometimes with vip.
// An award is for a range of places: {rankMin, rankMax, growId, growValue}.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "module/public/script/mvc/Parts.h"

struct Place {
  int64_t number;
  Value playerRecord;  // null if the place is free
};
// The places up to `maxPlace`, or up to the last player if it is 0. Players can share a place.
std::vector<Place> listPlaces(const Value& players, int64_t maxPlace = 0);
const Value& awardForPlace(const Value& awards, int64_t placeNumber);
// The last place with an award, but at most 100. The last award is often for all other players, and
// a million rows would need all the memory.
int64_t lastPlaceWithAward(const Value& awards);
// "3", or "未上榜" if the player isn't on the board.
std::string ownPlaceText(const Value& players);
// The player's name, or his id if the server hides names.
std::string displayedName(const Value& player);

// A row for each player on the board and for each free place with an award. `requiredScore` is the
// score that a free place requires. The layout needs the nodes of Activity/Ranks.layout.
Value leaderboardRows(const Value& players, const Value& awards = {}, int64_t maxPlace = 0,
                      int64_t requiredScore = 0);
void showLeaderboard(const Parts& page, const Value& rows);
// The first three places have a medal and a coloured row.
void showMedalOrPlace(const Row& row, int64_t placeNumber);
