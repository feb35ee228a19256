// Enters a zone from the room selection. If the player can't enter, a tip says why. If the server's
// data about the zones isn't there yet, it is requested first.
#pragma once

#include <functional>
#include <string>

class Node;

void enterZone(const Node& owner, int zoneId);
void quickEnterGame(const Node& owner);  // the best room for this player

// Calls `onAllowed` if the player can enter the zone: for a window that is shown before the room.
void runIfZoneAllowed(const Node& owner, int zoneId, std::function<void()> onAllowed);

std::string levelLimitText(int zoneId);  // a text with the cannon level that the zone needs

bool hasZoneIntroductionPopup();  // whether zones have one, where the player can unlock cannon
                                  // levels
