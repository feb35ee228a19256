/*
 * A label with the sum of a catch that springs up, stays, fades and removes itself, larger and
 * golden for the player's own coins.
 */
#include "module/kelpora/script/coins/CoinSum.h"

#include "engine/action/Actions.h"

CoinSum::CoinSum(int64_t coins, bool own)
    : BitmapLabel(own ? "font/goldnum.fnt" : "font/silverNum.fnt", "+" + std::to_string(coins)),
      scale_(own ? 0.9f : 0.65f) {
  constexpr double kGrows = 0.2, kStays = 0.8, kFades = 0.5;
  setScale(0);
  runAction(sequence(ease(Ease::BackOut, scaleTo(kGrows, scale_)), wait(kStays), fadeOut(kFades),
                     removeSelf()));
}

// Uses the final scale, since the current one starts at 0 and would claim no space.
Rect CoinSum::area() const {
  constexpr float kApart = 16;  // side by side they would be read as one
  const float width = getContentSize().width * scale_ + kApart;
  const float height = getContentSize().height * scale_;
  return {getPositionX() - width / 2, getPositionY() - height / 2, width, height};
}
