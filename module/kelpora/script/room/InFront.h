// What the player sees of the room. Whatever comes by itself, a guide or an offer, waits until no
// window, play or show lies over it.
#pragma once

#include <functional>

class Node;
class Room;

// By a window that was opened over it, and what stands in the room also by a show or a boss's
// banner.
bool isCovered(const Node& node);
void whenUncovered(Room& room, std::function<void()> act);  // at once, if it is
