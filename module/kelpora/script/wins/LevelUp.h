// The animation for a new player level. The room gets darker, and the rewards are shown until the
// player taps or some seconds have passed.
#pragma once

#include "module/kelpora/script/wins/Winnings.h"
#include "module/public/script/mvc/Parts.h"

class LevelUp : public PartsNode {
 public:
  LevelUp(Winnings winnings, int level);

  void close();  // the items fly to their counters

 private:
  Winnings winnings_;
};
