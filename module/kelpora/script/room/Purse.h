// A seat's coins. A new record of the player brings a new purse, and holds of the old one no longer
// matter to it.
#pragma once

#include "module/public/script/utils/Hold.h"

class Purse {
 public:
  explicit Purse(int64_t gold = 0) : gold(gold) {}

  int64_t gold;  // as the server said last
  int64_t shown() const { return gold - held_.sum(); }
  [[nodiscard]] Hold hold(int64_t amount) { return held_.hold(amount); }

 private:
  HeldBack held_;
};
