// The effects of a cannon or of wings on the player who wears them, as texts and bars.
#pragma once

#include "engine/core/Value.h"

class Parts;

struct Attributes {
  std::string grade;  // "C", "A", "s", "ss", "sss"; "" for other items
  Value texts;        // one line each
  Value lock, fury;   // a cannon's shots with that prop: {name, about, value}, up to 150
  // Wings can have a skill that must be unlocked.
  bool isLocked = false;
  int unlockCost = 0;  // in feather stones
};
Attributes attributesOf(int growId);

// Fills the layout piece WearableInfo.
void showAttributes(const Parts& node, int growId);
