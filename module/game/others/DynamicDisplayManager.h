// Which entries a game shows. The deployment can hide any of them: a file of the game's id says 0
// for the entry's number.
#pragma once

#include "engine/core/Value.h"

class DynamicDisplayManager {
 public:
  enum Entry { SHOUT = 14, CHARGE = 15, REGISTER = 26, FEEDBACK = 28, VQLIVE = 53, SHARE = 105 };

  explicit DynamicDisplayManager(int packageId);

  bool canDisplay(int entry) const;

 private:
  const Value switches_;  // {"15": 0}
};
