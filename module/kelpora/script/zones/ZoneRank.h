// The daily rank of a zone's score: today with what each place brings, yesterday with what it
// brought, the player's own place, the rules, and the door to the packs that bring more.
//   const bool rank = addZoneRank("ColorExchange", {4, "积分排行", nullptr, "dragonscore"},
//                                 {.request = "fish_dragon_score_rank_info", …});
#pragma once

#include "module/kelpora/script/zones/ZoneWindow.h"

struct ZoneRank {
  const char* request;
  const char* own;                // its field for the player's score today
  const char* score = "credits";  // and of an entry
  int places = 0;                 // 0: as many as there are awards for
  AmountStyle amounts = kAward;   // how awards are counted
  int asksAgain = 0;              // every so many minutes, just after the server counted
  bool wantsNames = false;        // today a place without a name counts as free
  const char* shop = "";          // popup
  const char* rules = "";         // of rules.json
};
bool addZoneRank(std::string_view window, const ZoneTab& tab, const ZoneRank& rank);
