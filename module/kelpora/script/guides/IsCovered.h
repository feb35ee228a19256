// Tells whether something covers the room. Guides and the room's waitingWindows wait until no
// window, bonus game or win animation covers it.
#pragma once

class Node;

// True if a window was opened over the node. For nodes of the room also true during a win animation
// or a boss banner.
bool isCovered(const Node& node);
