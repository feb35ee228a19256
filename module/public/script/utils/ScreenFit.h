// How screens that were laid out for 1280 x 720 points stand on screens of other shapes.
#pragma once

#include <optional>

#include "engine/core/Geometry.h"

class Node;

// What a panel of the design's height has to be scaled by; nothing where it stays as it is.
std::optional<float> windowScale();
// Scales a popup's panel by that, and centres it.
void fitPanel(Node& panel, Vec2 offset = {});
// Centres the panel without scaling it, and stretches what lies behind it over the whole screen.
void popupViewFitWindow(Node* background, Node* panel);

// Long screens have round corners and a notch: what stands at an edge moves away from it.
bool IPhoneXMore();
constexpr Vec2 OFFSET_FOR_IPX{30, 10};
