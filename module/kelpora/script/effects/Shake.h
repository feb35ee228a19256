// Shakes the room, for example for an explosion: `times` circles of `cycleSeconds` each.
#pragma once

class Node;

void shake(Node& view, double cycleSeconds, int times, float distance = 10);
