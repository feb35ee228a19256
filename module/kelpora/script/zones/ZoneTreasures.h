// A page with treasures that the player opens with a zone's score: caves, chests or shrines. The
// reply to `request` contains their prices and possible prizes, {needCostScore, awardIds,
// extraAwardIds} each. This file handles the replies to both requests. The tab has a red dot if the
// player can open the most expensive treasure.
#pragma once

#include "module/kelpora/script/zones/ZoneWindow.h"

struct ZoneTreasures {
  const char *request, *listField;      // a request, and the field of its reply with the treasures
  const char *openRequest, *typeField;  // the request that opens one, and its field that says which
  int score;                            // the item that pays for it
  const char* tooFew;
  std::vector<const char*> names;  // by their types, from 1; so are the pictures
  std::vector<const char*> pictures;
  bool sortsPrizes = false;
  bool startsAtBest = false;  // selects the best one that the player can open, not the first
};
bool addZoneTreasures(std::string_view window, ZoneTab tab, const ZoneTreasures& treasures);
bool canOpenTreasures(std::string_view window);  // the same as for the red dot
