/*
 * Builds a label that pops up, stays for a moment, fades and removes itself, so nothing else has
 * to delete it; the two public constructors only choose the font, size and time.
 */
#include "module/kelpora/script/wins/WinLabel.h"

#include "engine/node/Actions.h"
#include "module/kelpora/script/wins/GoodsRow.h"

WinLabel::WinLabel(const Ref<Label>& label, float scale, double visibleSeconds)
    : size_(label->getContentSize() * scale) {
  constexpr double kGrowSeconds = 0.2, kFadeSeconds = 0.5;
  addChild(label);
  // The node starts at scale 0, so size_ is computed from the final scale instead, and area() is
  // right from the first frame.
  setScale(0);
  runAction(sequence(ease(Ease::BackOut, scaleTo(kGrowSeconds, scale)), wait(visibleSeconds),
                     fadeOut(kFadeSeconds), removeSelf()));
}

WinLabel::WinLabel(int64_t coins, bool isOwn)
    : WinLabel(make<BitmapLabel>(isOwn ? "font/goldnum.fnt" : "font/silverNum.fnt",
                                 "+" + std::to_string(coins)),
               isOwn ? 0.9f : 0.65f, 0.8) {}

WinLabel::WinLabel(const std::string& text) : WinLabel(wonItemLabel(text, 24), 1, 1.5) {}

Rect WinLabel::area() const {
  constexpr float kGap = 16;  // otherwise two labels are read as one
  const auto [x, y] = getPosition();
  // A label 100 wide at x = 200 gets a width of 116 and covers 142 to 258.
  const float width = size_.width + kGap;
  return {x - width / 2, y - size_.height / 2, width, size_.height};
}
