// A page with the daily ranking of a zone's score: today's places with their rewards, yesterday's
// winners, the player's own place, the rules, and a button for the zone's shop.
//   const bool isRankPageAdded =
//       addZoneRank("ColorExchange", {.order = 4, .title = "积分排行", .feature = "dragonscore"},
//                   {.request = "fish_dragon_score_rank_info", …});
#pragma once

#include "module/kelpora/script/zones/ZoneWindow.h"

struct RankPageOptions {
  const char* request;
  const char* ownScoreField;                    // in the reply: the player's score today
  const char* scoreField = "credits";           // the score of an entry
  int placeCount = 0;                           // 0: as many as have a reward
  AmountStyle amountStyle = kAwardAmountStyle;  // the number format of the rewards
  int reloadMinutes = 0;              // requests it again after each multiple of these minutes
  bool showsUnnamedAsVacant = false;  // today, a place without a name is shown as vacant
  const char* shopPopup = "";
  const char* rulesKey = "";  // a key of rules.json
};
bool addZoneRank(std::string_view windowKey, const ZoneTab& tab, const RankPageOptions& options);
