// Where and when the coins of a catch pop up. Up to 8 coins are in one row, more are in two rows.
// They appear column by column.
#pragma once

#include <vector>

#include "engine/core/Geometry.h"

struct StackedCoin {
  Vec2 offsetFromCatch;  // relative to the place of the catch
  double delay;          // seconds until it appears
};

std::vector<StackedCoin> coinStack(int coinCount);
