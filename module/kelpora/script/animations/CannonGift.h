// The animation of the gift for a higher cannon level. A box flies to the middle, shakes and opens,
// and a list shows the items. When the player has closed the list, the items fly to their counters.
#pragma once

#include "module/kelpora/script/animations/Winnings.h"

class CannonGift : public Node {
 public:
  CannonGift(Winnings won, std::function<void()> then);

  bool isOpen = true;  // false after 8 s, even if the list is still open

 private:
  void list();
  void end();

  Winnings won_;
  bool isGiven_ = false;
};
