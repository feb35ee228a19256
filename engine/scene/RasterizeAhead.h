// Rasterizes vector images before they are first displayed, so that they don't delay a frame. This
// uses a worker thread, and includes all images of a node and its children.
#pragma once

#include "engine/draw/Texture.h"

class Node;

void rasterizeAhead(const Node& tree);

// The same for an image that is displayed larger than before. Until it is ready, the old pixels are
// used. Returns false if the image must be sharp immediately.
bool tryRasterizeLater(const Ref<Texture>& texture, float displayedResolution);

// Prepares pictures and characters immediately, by drawing them without displaying the result. This
// takes as long as a frame.
void prepareForDisplay(Node& tree);
