// Shakes the room, for example for an explosion: `times` circles of `cycle` seconds each.
#pragma once

class Node;

void shake(Node& view, double cycle, int times, float by = 10);
