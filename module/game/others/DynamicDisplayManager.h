// Tells which menu entries a game shows. To hide an entry, set its number to 0 in the file
// data/ID_DynamicDisplayConfig.lua, where ID is the game's id.
#pragma once

#include "engine/core/Value.h"

class DynamicDisplayManager {
 public:
  enum Entry { SHOUT = 14, CHARGE = 15, REGISTER = 26, FEEDBACK = 28, VQLIVE = 53, SHARE = 105 };

  explicit DynamicDisplayManager(int gameId);

  bool canDisplay(int menuEntry) const;

 private:
  const Value switches_;  // {"15": 0}
};
