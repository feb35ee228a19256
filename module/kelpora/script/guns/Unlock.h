// The next level of the player's cannon: its price, and whether he can pay it. The unlock bar, the
// popups and the cannon's plus button use these functions.
#pragma once

#include <cstdint>

#include "engine/core/Value.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"

struct UnlockPlan {
  const CannonLevel& nextLevel;
  int currencyId = 0;  // the item that pays for it
  int64_t cost = 0, ownedAmount = 0;
  int64_t replacementCost = 0;  // fragments or diamonds that replace the missing items
  enum { ByItems, ByFragments, ByDiamonds, Unaffordable } payment = Unaffordable;

  // Whether he can pay without diamonds.
  bool canPayWithoutDiamonds() const { return payment == ByItems || payment == ByFragments; }
};

int unlockedCannonLevel();  // the highest one
bool hasAllCannonLevels();  // if true, no higher level exists
UnlockPlan nextUnlock();
void tryUnlock();                   // or opens a window that offers to replace missing items
void requestUnlock(int level = 0);  // all levels up to this one; 0 for only the next one

// For a player who has the highest level that the room allows: offers the next zone, if there is
// one.
void offerNextZone();

// Stores the new level and the remaining items from the server's reply.
void storeUnlockReply(const Value& reply);
Value giftsForUnlock(const Value& reply);  // the gifts for all unlocked levels, added up
