// Treasures that a zone's score opens: caves, chests, shrines. What they cost and may hold comes
// with the reply to "request", {needCostScore, awardIds, extraAwardIds} each. What the two replies
// say is booked, and the tab has its red dot when the dearest can be opened.
#pragma once

#include "module/kelpora/script/zones/ZoneWindow.h"

struct ZoneTreasures {
  const char *request, *list;  // and the field of its reply with the treasures
  const char *open, *type;     // the request that opens one, and what says which one
  int score;                   // what it is paid with
  const char* tooFew;
  std::vector<const char*> names;  // by their types, from 1; a picture each
  std::vector<const char*> pictures;
  bool sorts = false;         // what they may hold
  bool startsAtBest = false;  // that the player can open; else at the first
};
bool addZoneCaves(std::string_view window, ZoneTab tab, const ZoneTreasures& caves);
bool canOpenCaves(std::string_view window);  // the same for the panel's glow
