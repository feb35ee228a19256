// The mark on a button or row behind which something new waits. A node wears one at most.
#pragma once

#include <string_view>

#include "engine/scene/Node.h"

constexpr std::string_view kRedDot = "public/res/img/icon_red_point.png";

// The offset counts from the node's upper right corner.
void setRedDot(Node& node, bool on, Vec2 offset = {-10, -10}, std::string_view picture = kRedDot);
