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

  // Shows the sum and more or fewer coins, depending on `points`, the value of the fish. `loud`
  // adds a sound and an effect.
  void burst(Vec2 from, int seat, Hold win, int points, double delay = 0, bool loud = true);
  // Each item is {growId, value}. The seat owns the items immediately, but its counters show them
  // only when they appear.
  void items(Vec2 from, int seat, const Value& items, double delay = 1, Counter counter = {});
  void prizes(int seat, const Value& items);               // the same, in a row in the middle
  void awards(Vec2 middle, int seat, const Value& items);  // the same, around any point
  // For items that the seat has already: only shows them.
  void fall(Vec2 middle, int seat, const Value& items, Counter counter = {});

  void makeRoomFor(const Node& plate);  // moves the sums away from a new plate

 private:
  enum class Counted { Now, Already };
  void row(Vec2 middle, const std::vector<float>& places, int seat, const Value& items,
           Counted counted = Counted::Now, Counter counter = {});
  void item(Vec2 from, int seat, const Value& item, double delay, Counter counter,
            Counted counted = Counted::Now);
  Vec2 purse(int seat) const;
  void write(const Ref<WinLabel>& sum, Vec2 at, double delay);
  void place(WinLabel& sum);  // moves it to a free place nearby
  std::vector<Rect> coveredPlaces(const WinLabel& without);

  Room& room_;
  std::vector<Weak<Node>> panels_;  // panels that may cover the sea
};
