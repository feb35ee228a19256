// The player has reached a new level: the room darkens, and what that brings is shown until he taps
// or some seconds have passed.
#pragma once

#include "module/kelpora/script/animations/Winnings.h"
#include "module/public/script/mvc/Parts.h"

class LevelUp : public PartsNode {
 public:
  LevelUp(Winnings won, int level);

  void close();  // the goods fall

 private:
  Winnings won_;
};
