// The coins of one catch: they pop up, hop twice and fly to a purse, which grows with each that
// lands. All of them are one node, as where each one is follows from the time alone.
#pragma once

#include "engine/anim/Animation.h"
#include "engine/scene/Node.h"
#include "module/kelpora/script/room/CoinStack.h"
#include "module/public/script/utils/Purse.h"

class CoinBurst : public Node {
 public:
  // Own coins are golden, those of others silver. The call hears of the first that lands.
  CoinBurst(Vec2 to, int coins, bool own, Hold win, double delay, std::function<void()> lands);

  Rect area() const;  // that they take in their parent, until they fly

 protected:
  void draw(Canvas& canvas) override;

 private:
  void pass(double seconds);
  Vec2 placeOf(const StackedCoin& coin, double age) const;
  double flight(const StackedCoin& coin) const;
  float wayHome(const StackedCoin& coin, double age) const;  // how much of it is behind it

  const Vec2 to_;
  const std::vector<StackedCoin> coins_;
  const float size_;  // of a coin
  const Ref<Animation> turning_;
  Hold win_;
  std::function<void()> lands_;
  double time_;  // since the first one popped up
  size_t landed_ = 0;
};
