// The badge over a fish, which shows what it pays: an item in a bubble, a picture or a figure, and
// a number. The number is its gathered coins or its multiple.
#pragma once

#include <algorithm>

#include "engine/draw/Label.h"
#include "module/kelpora/script/data/TableFish.h"

class FishBadge : public Node {
 public:
  explicit FishBadge(const FishKind& kind);

  void face(bool mirrored);  // turns it with the fish, but keeps it readable
  void showBossSign();       // shows a boss sign for a moment
  void setScore(int64_t score);
  void addCoins(int64_t coins);
  void countCoins(int64_t all) { addCoins(std::max<int64_t>(all - coins_, 0)); }  // sets a minimum

 private:
  void addArt(const FishSign& sign);
  void write(const std::string& text);

  const FishSign& sign_;
  Label* number_ = nullptr;
  int64_t coins_ = 0;
};
