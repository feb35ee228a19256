// The coins of one catch. They pop up, hop twice and fly to the winner's purse, which grows with
// each coin that lands. One node draws all of them, because their positions depend only on the
// time.
#pragma once

#include "engine/anim/Animation.h"
#include "engine/scene/Node.h"
#include "module/kelpora/script/room/CoinStack.h"
#include "module/public/script/utils/Purse.h"

class CoinBurst : public Node {
 public:
  // The player's own coins are golden, those of others silver. `firstLanded` is called with the
  // first coin that lands.
  CoinBurst(Vec2 to, int coins, bool isOwn, Hold win, double delay,
            std::function<void()> firstLanded);

  Rect area() const;  // in the parent; empty once the coins fly

 protected:
  void draw(Canvas& canvas) override;

 private:
  void advance(double seconds);
  Vec2 placeOf(const StackedCoin& coin, double age) const;
  double flightSeconds(const StackedCoin& coin) const;
  float flownFraction(const StackedCoin& coin, double age) const;

  const Vec2 to_;
  const std::vector<StackedCoin> coins_;
  const float size_;  // of a coin
  const Ref<Animation> animation_;
  Hold win_;
  std::function<void()> firstLanded_;
  double time_;  // since the first one popped up
  size_t landedCoins_ = 0;
};
