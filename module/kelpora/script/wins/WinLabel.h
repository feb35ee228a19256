// The text of a win, "+300" or "强化石x2". It is visible for a moment at the place of the catch.
#pragma once

#include "engine/node/Label.h"

class WinLabel : public Node {
 public:
  WinLabel(int64_t coins, bool isOwn);
  explicit WinLabel(const std::string& text);

  Rect area() const;  // in the parent, at full size

 private:
  WinLabel(const Ref<Label>& label, float scale, double visibleSeconds);

  const Size size_;
};
