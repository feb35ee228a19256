// Vector art is painted when it is first seen. This does it before, beside the frames, for all that
// a figure or a layout shows, while there is more to load.
#pragma once

#include "engine/draw/Texture.h"

class Node;

void paintAhead(const Node& tree);

// The same for what is now seen larger than it was painted for. Until it is there, what there is
// will do; false where it has to be sharp at once.
bool paintFiner(const Ref<Texture>& texture, float sharpness);

// Pictures and letters at once, by drawing them where nobody sees it. It takes a frame's time.
void drawUnseen(Node& tree);
