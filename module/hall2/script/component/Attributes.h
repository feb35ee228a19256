// What a gun or wings do for whoever wears them, in words and bars.
#pragma once

#include "engine/core/Value.h"

class Parts;

struct Attributes {
  std::string grade;  // "C", "A", "s", "ss", "sss"; "" for what is neither
  Value texts;        // a line each
  Value lock, fury;   // of a gun while that prop runs: {name, about, value}, up to 150
  // Wings have a skill that has to be unlocked.
  bool isLocked = false;
  int unlockCost = 0;  // feather stones
};
Attributes attributesOf(int growId);

// Fills a WearableInfo of a layout.
void showAttributes(const Parts& node, int growId);
