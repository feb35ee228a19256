// The animation of the gift for a higher cannon level. A box flies to the middle, shakes and opens,
// and a list shows the items. When the player has closed the list, the items fly to their counters.
#pragma once

#include "module/kelpora/script/wins/Winnings.h"

class CannonGift : public Node {
 public:
  CannonGift(Winnings winnings, std::function<void()> barUnblocked,
             std::function<void(const Value& items)> listClosed);

  bool blocksUnlockBar = true;  // for 8 s, even if the list is closed sooner

 private:
  void showItems();
  void removeIfDone();

  Winnings winnings_;
  const std::function<void(const Value& items)> listClosed_;
  bool isListClosed_ = false;
};
