// How the coins of a catch pop up: in one row up to eight, in two rows above, column by column.
#pragma once

#include <vector>

#include "engine/core/Geometry.h"

struct StackedCoin {
  Vec2 place;    // from the point of the catch
  double after;  // s
};

std::vector<StackedCoin> coinStack(int coins);
