// How screens that were laid out for 1280 x 720 points stand on screens of other shapes.
#pragma once

#include "engine/core/Geometry.h"

// Before a screen is built: a wider window shows less of the height, a narrower one gets empty
// bands.
void fitScreen();

// What a bar of the lobby has to be scaled by.
float windowScale();

// Long screens have round corners and a notch: what stands at an edge moves away from it.
bool IPhoneXMore();
constexpr Vec2 OFFSET_FOR_IPX{30, 10};
