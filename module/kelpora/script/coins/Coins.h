// Shows what a catch pays: coins burst from the fish and fly to the winner, and items follow. The
// purse shows the coins as they land. If the animation is removed earlier, it shows them
// immediately.
#pragma once

#include "module/kelpora/script/room/Room.h"

// The counter at the upper edge that the player's own items fly to. If x is 0, they fly to the
// usual counter of the item, or to the gun.
struct Counter {
  Counter(float x = 0, float below = 30) : x(x), below(below) {}
  float x, below;  // below: the distance from the edge
};

class WinLabel;

class Coins : public Node {
 public:
  explicit Coins(Room& room);

  // Shows the won amount and more or fewer coins, depending on `points`, the value of the fish.
  // `withEffects` adds a sound and an effect.
  void burst(Vec2 from, int seat, Hold win, int points, double delay = 0, bool withEffects = true);
  // Each item is {growId, value}. The seat owns the items immediately, but its counters show them
  // only when they appear.
  void dropItems(Vec2 from, int seat, const Value& items, double delay = 1, Counter counter = {});
  void dropPrizes(int seat, const Value& items);               // the same, in a row in the middle
  void dropAwards(Vec2 middle, int seat, const Value& items);  // the same, around any point
  // For items that the seat has already: only shows them.
  void showItems(Vec2 middle, int seat, const Value& items, Counter counter = {});

  void moveLabelsAwayFrom(const Node& plate);

 private:
  enum class Ownership { New, Existing };
  void dropRow(Vec2 middle, const std::vector<float>& places, int seat, const Value& items,
               Ownership ownership = Ownership::New, Counter counter = {});
  void dropItem(Vec2 from, int seat, const Value& item, double delay, Counter counter,
                Ownership ownership = Ownership::New);
  Vec2 pursePosition(int seat) const;
  void addLabel(const Ref<WinLabel>& label, Vec2 position, double delay);
  void moveToFreePlace(WinLabel& label);
  std::vector<Rect> areasToAvoid(const WinLabel& ownLabel);

  Room& room_;
  std::vector<Weak<Node>> panels_;  // panels that may cover the sea
};
