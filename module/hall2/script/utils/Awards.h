// Small rules about what players win, that several screens share.
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Value.h"

// Items of one kind as one item, in the order in which the kinds come first.
Value summed(const Value& items);

// Wears what is new and can be worn: any head frame, a title or wings when there are none.
void equipNewItems(const Value& items);

// What friends who were invited have brought. The reply to friend_invite_info has a step for each
// sum that they charged together.
struct InvitationAwards {
  Value ready;  // what can be claimed now, summed up
  Value taken;  // all there is, once all of it was claimed
};
InvitationAwards checkFriendsInvitationAward(const Value& info);

// The cards of the gold medal game: what they are called and what they are worth.
struct GoldCard {
  std::string name;
  int64_t value;
};
GoldCard goldCard(int growId);  // without a name and a value if the item is no card
int64_t worthOfCards(const Value& growIds);

// Races and their popups begin on the minute: the seconds until the server's clock shows the next
// minute that these divide.
int secondsToNext(int minutes);
int64_t secondsToNextDay();

std::string giftHours();  // of the timed gift: the first until they are over, then the second
