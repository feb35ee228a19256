// What a catch has brought, "+300", for a moment where it was caught.
#pragma once

#include "engine/draw/Label.h"

class CoinSum : public BitmapLabel {
 public:
  CoinSum(int64_t coins, bool own);

  Rect area() const;  // that it takes in its parent when it is fully grown

 private:
  const float scale_;
};
