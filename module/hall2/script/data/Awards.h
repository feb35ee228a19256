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
  Value claimableItems;     // can be claimed now; one item of each kind
  Value itemsIfAllClaimed;  // all rewards if all of them were claimed, otherwise null
};
InvitationAwards checkFriendsInvitationAward(const Value& info);

// The names and values of the cards in the gold medal game.
struct GoldCard {
  std::string name;
  int64_t value;
};
GoldCard goldCard(int growId);  // "" and 0 if the item isn't a card
int64_t valueOfGoldCards(const Value& growIds);

// Races and their popups begin on the minute. Returns the seconds until the server's clock reaches
// a minute that is a multiple of `intervalMinutes`.
int secondsToNextInterval(int intervalMinutes);
int64_t secondsToNextDay();

// When the timed gift can be claimed: today's first period until it ends, then the second.
std::string timedGiftPeriodText();
