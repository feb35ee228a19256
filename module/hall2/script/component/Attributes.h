// The effects of a cannon or of wings on the player who wears them, as texts and bars.
#pragma once

#include "engine/core/Value.h"

class Parts;

struct Attributes {
  std::string grade;  // "C级", "A级", "S级", "SS级", "SSS级"; "" for other items
  Value effectTexts;  // one line each
  // Ratings of a cannon's shots while the lock or the fury prop is active: {name, about, value}, up
  // to 150.
  Value lockPropRatings, furyPropRatings;
  // Wings can have a skill that must be unlocked.
  bool isSkillLocked = false;
  int unlockCost = 0;  // in feather stones
};
Attributes attributesOf(int growId);

// Fills the layout piece WearableInfo.
void showAttributes(const Parts& parts, int growId);
