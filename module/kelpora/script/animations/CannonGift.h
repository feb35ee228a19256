// A higher level of the own cannon brings a gift: its box flies to the middle, shakes and opens, a
// list names the goods, and they fall home when the player has read it.
#pragma once

#include "module/kelpora/script/animations/Winnings.h"

class CannonGift : public Node {
 public:
  CannonGift(Winnings won, std::function<void()> then);

  bool isOpen = true;  // the list may stay a little longer

 private:
  void list();
  void end();

  Winnings won_;
  bool isGiven_ = false;
};
