// What a catch has brought, "+300" or "强化石x2", for a moment where it was caught.
#pragma once

#include "engine/draw/Label.h"

class WinLabel : public Node {
 public:
  WinLabel(int64_t coins, bool own);
  explicit WinLabel(const std::string& goods);

  Rect area() const;  // that it takes in its parent when it is fully grown

 private:
  WinLabel(const Ref<Label>& text, float scale, double stays);

  const Size size_;
};
