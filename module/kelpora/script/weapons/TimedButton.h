// A button that presses itself after a time. After a press it is disabled for a moment. From then
// on only the player can press it.
#pragma once

#include <functional>

class Node;

// Uses the node "Button".
void setUpTimedButton(Node& layout, double secondsUntilAutoPress, std::function<void()> onPressed);
