// The next level of the player's cannon: its price, and whether he can pay it. The unlock bar, the
// popups and the cannon's plus button use these functions.
#pragma once

#include <cstdint>

#include "engine/core/Value.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"

struct UnlockPlan {
  const CannonLevel& next;
  int currency = 0;  // the item that pays for it
  int64_t cost = 0, owned = 0;
  int64_t replacementCost = 0;  // fragments or diamonds that replace the missing items
  enum { Ready, ByFragments, ByDiamonds, Lacks } payment = Lacks;

  // Whether he can pay without diamonds.
  bool isCovered() const { return payment == Ready || payment == ByFragments; }
};

int unlockedLevel();  // the highest one
bool hasAllLevels();  // if true, no higher level exists
UnlockPlan nextUnlock();
void payUnlock();                // or opens a window that offers to replace missing items
void sendUnlock(int level = 0);  // all levels up to this one; 0 for only the next one

// If the room allows no higher level: offers the next zone, if there is one.
void offerNextZone();

// Stores the new level and the remaining items from the server's reply.
void storeUnlock(const Value& reply);
Value giftsOf(const Value& reply);  // the gifts for all unlocked levels, added up
