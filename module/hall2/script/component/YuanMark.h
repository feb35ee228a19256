// Shows the value of coupons in yuan, if the server allows it. `valueFen` is in hundredths of a
// yuan.
#pragma once

#include <cstdint>

#include "engine/core/Geometry.h"

class Node;

void createYuanMark(Node& parent, Vec2 position, int64_t valueFen);
