// What a catch pays out for all to see: coins that burst from the fish and fly to the winner, items
// that follow. The purse shows them as they land; whatever ends the show gives them back at once.
#pragma once

#include "module/kelpora/script/room/Room.h"

// Where own things are counted, at the upper edge. 0: at the item's own place, or the gun.
struct Counter {
  Counter(float x = 0, float below = 30) : x(x), below(below) {}
  float x, below;  // so far below the edge
};

class WinLabel;

class Coins : public Node {
 public:
  explicit Coins(Room& room);

  // As many coins as the fish was worth in points, with the sum beside them.
  void burst(Vec2 from, int seat, Hold win, int points, double delay = 0, bool loud = true);
  // {growId, value} each. The seat owns them at once, and sees them counted when they start. Own
  // ones may have a counter at the upper edge to fly to; 0: the item's own, or the gun.
  void items(Vec2 from, int seat, const Value& items, double delay = 1, Counter counter = {});
  void prizes(int seat, const Value& items);               // the same from a row in the middle
  void awards(Vec2 middle, int seat, const Value& items);  // or about any point
  // Counted already: they only fall.
  void fall(Vec2 middle, int seat, const Value& items, Counter counter = {});

  void makeRoomFor(const Node& plate);  // which has just come: sums that stood there go beside it

 private:
  enum class Counted { Now, Already };
  void row(Vec2 middle, const std::vector<float>& places, int seat, const Value& items,
           Counted counted = Counted::Now, Counter counter = {});
  void item(Vec2 from, int seat, const Value& item, double delay, Counter counter,
            Counted counted = Counted::Now);
  Vec2 purse(int seat) const;
  void write(const Ref<WinLabel>& sum, Vec2 at, double delay);
  void place(WinLabel& sum);  // near where it stands
  std::vector<Rect> coveredPlaces(const WinLabel& without);

  Room& room_;
  std::vector<Weak<Node>> panels_;  // that may lie over the sea
};
