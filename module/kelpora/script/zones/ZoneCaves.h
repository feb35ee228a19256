// Treasures that a zone's score opens: caves, chests, shrines. What they cost and may hold comes
// with the reply to "request", {needCostScore, awardIds, extraAwardIds} each.
#pragma once

#include "module/kelpora/script/zones/ZoneWindow.h"

struct ZoneCaves {
  const char *request, *list;  // its reply, which must be kept, and the field with the treasures
  const char *open, *type;     // the request that opens one, and what says which one
  int score;                   // what it is paid with
  const char* tooFew;
  std::vector<const char*> names;  // by their types, from 1; a picture each
  std::vector<const char*> pictures;
  bool sorts = false;  // what they may hold
};
bool addZoneCaves(std::string_view window, const ZoneTab& tab, const ZoneCaves& caves);
