// A page with treasures that the player opens with a zone's score: caves, chests or shrines. The
// reply to `request` contains their prices and possible prizes, {needCostScore, awardIds,
// extraAwardIds} each. This file handles the replies to both requests. The tab has a red dot if the
// player can open the most expensive treasure.
#pragma once

#include "module/kelpora/script/zones/ZoneWindow.h"

struct TreasurePageOptions {
  const char *request, *treasuresField;  // a request, and the field of its reply with the treasures
  const char *openRequest, *typeField;  // the request that opens one, and its field that says which
  int scoreId;                          // the item that pays for it
  const char* tooFewText;
  std::vector<const char*> names;  // by their types, from 1; so are the pictures
  std::vector<const char*> pictures;
  bool sortsPrizes = false;
  bool preselectsBest = false;  // selects the best one that the player can open, not the first
};
bool addZoneTreasures(std::string_view windowKey, ZoneTab tab, const TreasurePageOptions& options);
bool canOpenBestTreasure(std::string_view windowKey);  // whether its tab has a red dot
