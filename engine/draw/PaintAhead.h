// Vector art is painted when it is first seen. This does it before, beside the frames, for all that
// a figure or a layout shows, while there is more to load.
#pragma once

class Node;

void paintAhead(const Node& tree);
