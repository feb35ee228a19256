// The next level of the player's cannon: what it takes and whether he can pay it. Bar, popups and
// the cannon's plus button all ask here, and pay here.
#pragma once

#include <cstdint>

#include "engine/core/Value.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"

struct UnlockPlan {
  const CannonLevel& next;
  int currency = 0;  // an item
  int64_t need = 0, own = 0;
  int64_t extra = 0;  // fragments or diamonds that make up for what is missing
  enum { Ready, ByFragments, ByDiamonds, Lacks } verdict = Lacks;

  // Diamonds are asked for, never counted on.
  bool isCovered() const { return verdict == Ready || verdict == ByFragments; }
};

int unlockedLevel();  // the highest one
bool hasAllLevels();  // and there is none above it
UnlockPlan nextUnlock();
void payUnlock();                // or leads on to what makes up the rest
void sendUnlock(int level = 0);  // everything up to that one; 0: the next

// The room allows no higher level: the next one is offered, where there is one.
void offerNextZone();

// What the player has then, from the server's reply: the level, and what is left of what it took.
void takeUnlock(const Value& reply);
Value giftsOf(const Value& reply);  // one for each level that has any, together
