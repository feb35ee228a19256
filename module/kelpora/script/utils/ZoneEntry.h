// The ways from the choice of rooms into a zone. Each leads in, or the player reads why not. What
// the server has not told yet is asked for first.
#pragma once

#include <functional>
#include <string>

class Node;

void enterZone(const Node& owner, int zone);
void quickEnterGame(const Node& owner);  // the best room for this player
void enterDragon(const Node& owner);     // the treasure's own choice of halls, when it is open
bool isDragonOpen();                     // as the server said last; else the player reads why not

// For what comes between the player and the room: "then" follows where he may enter.
void whereAllowed(const Node& owner, int zone, std::function<void()> then);

std::string limitOf(int zone);  // what a zone asks of the cannon, in words

bool hasIntroduction();  // zones can be explained, and their cannon levels unlocked there
