// Rasterizes vector images before they are first displayed, so that they don't delay a frame.
#pragma once

class Node;

// Rasterizes all images of a node and its children, on a worker thread.
void rasterizeAhead(const Node& tree);

// Prepares pictures and characters immediately, by drawing them without displaying the result. This
// takes as long as a frame.
void prepareForDisplay(Node& tree);
