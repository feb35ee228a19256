// Enters a zone from the room selection. If the player can't enter, a tip says why. If the server's
// data about the zones isn't there yet, it is requested first.
#pragma once

#include <functional>
#include <string>

class Node;

void enterZone(const Node& owner, int zone);
void quickEnterGame(const Node& owner);  // the best room for this player
void enterDragon(const Node& owner);     // the selection of the treasure's halls, if it is open
bool isDragonOpen();                     // by the server's last reply; if not, a tip says why

// Calls `done` if the player can enter the zone: for a window that is shown before the room.
void ifAllowed(const Node& owner, int zone, std::function<void()> done);

std::string levelLimitText(int zone);  // a text with the cannon level that the zone needs

bool hasIntroduction();  // whether zones have one, where the player can unlock cannon levels
