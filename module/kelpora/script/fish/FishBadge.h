// The badge over a fish, which shows what it pays: an item in a bubble, a picture or a figure, and
// a number. The number is its gathered coins or its multiplier.
#pragma once

#include <algorithm>

#include "engine/node/Label.h"
#include "module/kelpora/script/data/TableFish.h"

class FishBadge : public Node {
 public:
  explicit FishBadge(const FishKind& kind);

  void setMirrored(bool isMirrored);  // turns it with the fish, but keeps it readable
  void showBossSign();                // shows a boss sign for a moment
  void setMultiplier(int64_t multiplier);
  void addGatheredCoins(int64_t coins);
  void raiseGatheredCoinsTo(int64_t coins) {
    addGatheredCoins(std::max<int64_t>(coins - gatheredCoins_, 0));
  }

 private:
  void addArt(const FishSign& sign);
  void setNumberText(const std::string& text);

  const FishSign& sign_;
  Label* numberLabel_ = nullptr;
  int64_t gatheredCoins_ = 0;
};
