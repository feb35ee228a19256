// Tells whether something covers the room. Guides and offers that open by themselves wait until no
// window, bonus game or win animation covers it.
#pragma once

#include <functional>

class Node;
class Room;

// True if a window was opened over the node. For nodes of the room also true during a win animation
// or a boss banner.
bool isCovered(const Node& node);
// Calls `act` as soon as the room isn't covered and no guide is running. That can be immediately.
void runWhenUncovered(Room& room, std::function<void()> act);
