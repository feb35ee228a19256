// Marks coupons in an item cell with their value in yuan, if the server allows it.
#pragma once

#include "engine/core/Value.h"

class Node;

void createYuanMark(Node& itemCell, const Value& item);
