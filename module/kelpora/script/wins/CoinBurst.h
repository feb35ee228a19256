// The coins of one catch. They pop up, hop twice and fly to the winner's purse, which grows with
// each coin that lands. One node draws all of them, because their positions depend only on the
// time.
#pragma once

#include "engine/node/Animation.h"
#include "engine/node/Node.h"
#include "module/kelpora/script/wins/CoinStack.h"
#include "module/public/script/utils/Purse.h"

class CoinBurst : public Node {
 public:
  // The player's own coins are golden, those of others silver. `coinIconPosition` is in the parent.
  // `onFirstLanded` is called with the first coin that lands.
  CoinBurst(Vec2 coinIconPosition, int coinCount, bool isOwn, HeldBackWin heldBackCoins,
            double delay, std::function<void()> onFirstLanded);

  Rect area() const;  // in the parent; empty once the coins fly

 protected:
  void draw(Canvas& canvas) override;

 private:
  void advance(double seconds);
  // `age` is the time in s since this coin popped up. The position is relative to this node.
  Vec2 positionOf(const StackedCoin& coin, double age) const;
  double flightSeconds(const StackedCoin& coin) const;
  float flownFraction(const StackedCoin& coin, double age) const;

  const Vec2 coinIconPosition_;
  const std::vector<StackedCoin> coins_;
  const float coinSize_;
  const Ref<Animation> animation_;
  HeldBackWin heldBackCoins_;
  std::function<void()> onFirstLanded_;
  double elapsed_;  // s since the first one popped up
  size_t releasedCoinCount_ = 0;
};
