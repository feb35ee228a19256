// What a catch has brought, "+300" or "强化石x2", for a moment where it was caught.
#pragma once

#include "engine/draw/Label.h"

class CoinSum : public Node {
 public:
  CoinSum(int64_t coins, bool own);
  explicit CoinSum(const std::string& goods);

  Rect area() const;  // that it takes in its parent when it is fully grown

 private:
  CoinSum(const Ref<Label>& text, float scale, double stays);

  const Size size_;
};
