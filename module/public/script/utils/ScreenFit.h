// Adapts layouts for 1280 x 720 points to screens of other shapes.
#pragma once

#include "engine/core/Geometry.h"

// Sets the design resolution. Call it before a screen is created. On a window wider than 16:9, the
// design is less than 720 points high; on a narrower one there are black bands.
void fitScreen();

// The scale for bars and panels: less than 1 on a window wider than 16:9.
float windowScale();

// Whether this is a very long phone screen, with round corners and a notch. Nodes at its edges are
// moved inwards by this offset.
bool IPhoneXMore();
constexpr Vec2 OFFSET_FOR_IPX{30, 10};
