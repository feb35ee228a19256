// The red dot on a button or row that leads to something new. A node has at most one.
#pragma once

#include <string_view>

#include "engine/node/Node.h"

constexpr std::string_view kRedDotPicture = "public/res/img/icon_red_point.png";

// `offset` is relative to the node's upper right corner.
void setRedDot(Node& node, bool isShown, Vec2 offset = {-10, -10},
               std::string_view picture = kRedDotPicture);
