/*
 * Shows a text that grows, stays for a while, fades and then removes itself. Both public
 * constructors only choose font, scale and time and leave the rest to the private one.
 */
#include "module/kelpora/script/coins/WinLabel.h"

#include "engine/action/Actions.h"
#include "module/kelpora/script/coins/GoodsRow.h"

// The size is that of the text at its final scale, because the node itself starts at scale 0.
WinLabel::WinLabel(const Ref<Label>& text, float scale, double stays)
    : size_(text->getContentSize() * scale) {
  constexpr double kGrows = 0.2, kFades = 0.5;
  addChild(text);
  setScale(0);
  runAction(sequence(ease(Ease::BackOut, scaleTo(kGrows, scale)), wait(stays), fadeOut(kFades),
                     removeSelf()));
}

WinLabel::WinLabel(int64_t coins, bool isOwn)
    : WinLabel(make<BitmapLabel>(isOwn ? "font/goldnum.fnt" : "font/silverNum.fnt",
                                 "+" + std::to_string(coins)),
               isOwn ? 0.9f : 0.65f, 0.8) {}

WinLabel::WinLabel(const std::string& text) : WinLabel(goodsLabel(text, 24), 1, 1.5) {}

Rect WinLabel::area() const {
  constexpr float kApart = 16;  // otherwise two labels are read as one
  const auto [x, y] = getPosition();
  // Adds 8 on either side: a text 100 wide at x = 200 takes in 142 to 258.
  const float width = size_.width + kApart;
  return {x - width / 2, y - size_.height / 2, width, size_.height};
}
