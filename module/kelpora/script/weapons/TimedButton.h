// A button that presses itself after a time. After a press it is disabled for a moment. From then
// on only the player can press it.
#pragma once

#include <functional>

class Node;

void pressAfter(Node& layout, double seconds, std::function<void()> act);  // uses the node "Button"
