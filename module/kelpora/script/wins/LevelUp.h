// The animation for a new player level. The room gets darker, and the rewards are shown until the
// player taps or some seconds have passed. It waits until its parent has no other children and no
// window covers it. If either happens later, it starts again after that.
#pragma once

#include "module/kelpora/script/wins/Winnings.h"
#include "module/public/script/mvc/Parts.h"

class LevelUp : public PartsNode {
 public:
  LevelUp(Winnings winnings, int newLevel);

  void close();  // the items fly to their counters

  int level;  // can rise while the animation waits

 private:
  void start();
  void stop();

  Winnings winnings_;
};
