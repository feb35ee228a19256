// Shows what a catch pays: coins burst from the fish and fly to the winner, and items follow. The
// purse shows the coins as they land. If the animation is removed earlier, it shows them
// immediately. Plates and effects of catches are in this layer, too.
#pragma once

#include "module/kelpora/script/room/Room.h"

// Where the player's own items fly to: a point at the upper edge. If x is 0, they fly to the usual
// target of the item, or to the gun.
struct ItemTarget {
  ItemTarget(float x = 0, float distanceFromTop = 30) : x(x), distanceFromTop(distanceFromTop) {}
  float x, distanceFromTop;
};

class WinLabel;

class Coins : public Node {
 public:
  explicit Coins(Room& room);

  // Shows the won amount and more or fewer coins, depending on `fishValue`: the value of the fish,
  // or the multiplier of a bonus win. `withEffects` adds a sound and an effect.
  void burst(Vec2 from, int seatNumber, HeldBackWin heldBackCoins, int fishValue, double delay = 0,
             bool withEffects = true);
  // Each item is {growId, value}. The seat owns the items immediately, but its counters show them
  // only when they appear.
  void dropItems(Vec2 from, int seatNumber, const Value& items, double delay = 1,
                 ItemTarget target = {});
  // The same without a delay, in a row in the middle of the room, or around any other point.
  void dropItemRowInMiddle(int seatNumber, const Value& items);
  void dropItemRowAround(Vec2 middle, int seatNumber, const Value& items);
  // For items that the seat has already: only shows them.
  void showOwnedItems(Vec2 middle, int seatNumber, const Value& items, ItemTarget target = {});

  void moveLabelsAwayFrom(const Node& plate);

 private:
  enum class Ownership { New, Existing };
  void dropRow(Vec2 middle, const std::vector<float>& offsetsX, int seatNumber, const Value& items,
               Ownership ownership = Ownership::New, ItemTarget target = {});
  void dropItem(Vec2 from, int seatNumber, const Value& item, double delay, ItemTarget target,
                Ownership ownership = Ownership::New);
  Vec2 walletPosition(int seatNumber) const;
  void addLabel(const Ref<WinLabel>& label, Vec2 position, double delay);
  void moveToFreePlace(WinLabel& label);
  std::vector<Rect> areasToAvoid(const WinLabel& movedLabel);

  Room& room_;
  std::vector<Weak<Node>> panels_;  // panels that may cover the sea
};
