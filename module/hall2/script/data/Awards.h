// Small functions about prizes, used by several screens.
#pragma once

#include "engine/core/Value.h"

// The state of a reward, as the server numbers it: 0 to 2. setClaimButton() ignores other numbers.
enum class AwardState { NotReached, Claimable, Claimed };

// Equips new items: any head frame, but a title or wings only if the player wears none.
void equipNewItems(const Value& items);

// The rewards for inviting friends. The reply to friend_invite_info has steps: a step is reached
// when the friends have paid that sum together.
struct InvitationAwards {
  Value claimableItems;     // can be claimed now; one item of each kind
  Value itemsIfAllClaimed;  // all rewards if all of them were claimed, otherwise null
};
InvitationAwards checkFriendsInvitationAward(const Value& info);
