// Shakes the room, for example for an explosion: `cycleCount` circles of `cycleSeconds` each.
#pragma once

class Node;

void shake(Node& view, double cycleSeconds, int cycleCount, float distance = 10);
