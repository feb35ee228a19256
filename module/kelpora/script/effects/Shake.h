// The room shakes under something heavy: so many times round, each in `cycle` seconds.
#pragma once

class Node;

void shake(Node& view, double cycle, int times, float by = 10);
