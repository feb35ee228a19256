// What hangs over a fish to tell what it gives: an item in a bubble, a picture or a figure, and a
// number: the coins that it has gathered, or its multiple.
#pragma once

#include <algorithm>

#include "engine/draw/Label.h"
#include "module/kelpora/script/data/TableFish.h"

class FishBadge : public Node {
 public:
  explicit FishBadge(const FishKind& kind);

  void face(bool mirrored);  // with its fish, and can be read
  void callBoss();           // it says that he is one, and what he gives after that
  void setScore(int64_t score);
  void addCoins(int64_t coins);
  void countCoins(int64_t all) { addCoins(std::max<int64_t>(all - coins_, 0)); }  // at least

 private:
  void addArt(const FishSign& sign);
  void write(const std::string& text);

  const FishSign& sign_;
  Label* number_ = nullptr;
  int64_t coins_ = 0;
};
