// Tells what coupons are worth in money, where the server wants it told.
#pragma once

#include <cstdint>

#include "engine/core/Geometry.h"

class Node;

void createYuanMark(Node& parent, Vec2 place, int64_t fen);
