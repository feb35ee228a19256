// Small functions about prizes, used by several screens.
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Value.h"

// The state of a reward, as the server numbers it: 0 to 2. setClaimButton() ignores other numbers.
enum class AwardState { NotReached, Claimable, Claimed };

// Adds up items of the same kind. Keeps their order.
Value mergeItems(const Value& items);

// Equips new items: any head frame, but a title or wings only if the player wears none.
void equipNewItems(const Value& items);

// The rewards for inviting friends. The reply to friend_invite_info has steps: a step is reached
// when the friends have paid that sum together.
struct InvitationAwards {
  Value claimable;  // can be claimed now; one item of each kind
  Value claimed;    // all rewards if all of them were claimed, otherwise null
};
InvitationAwards checkFriendsInvitationAward(const Value& info);

// The names and values of the cards in the gold medal game.
struct GoldCard {
  std::string name;
  int64_t value;
};
GoldCard goldCard(int growId);  // "" and 0 if the item isn't a card
int64_t valueOfCards(const Value& growIds);

// Races and their popups begin on the minute. Returns the seconds until the server's clock reaches
// a minute that is a multiple of `minutes`.
int secondsToNext(int minutes);
int64_t secondsToNextDay();

std::string giftHours();  // of the timed gift: today's first period until it ends, then the second
