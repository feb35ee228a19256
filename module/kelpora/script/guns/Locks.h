// The fish that the player's gun is locked on while a prop is active, one for each barrel. If a
// fish is out of reach, its barrel takes the best other one, see FishField::lockTargets.
#pragma once

#include <cstdint>
#include <vector>

class Fish;
class Room;

class Locks {
 public:
  explicit Locks(Room& room) : room_(room) {}

  std::vector<Fish*> aim(size_t barrels);  // empty if there are no fish
  void take(Fish& fish);  // the player has touched this fish: the next barrel takes it
  void rest();            // the prop has ended; the next one continues with the same fish

 private:
  Fish* find(int64_t id) const;
  void mark(int64_t id, bool locked) const;

  Room& room_;
  std::vector<int64_t> fish_;
  size_t next_ = 0;
};
