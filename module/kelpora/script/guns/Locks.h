// The fish that the own gun is locked to while a prop runs, one for each barrel. A barrel keeps its
// fish until that is out of reach, and then takes the most wanted one there is.
#pragma once

#include <cstdint>
#include <vector>

class Fish;
class Room;

class Locks {
 public:
  explicit Locks(Room& room) : room_(room) {}

  std::vector<Fish*> aim(size_t barrels);  // empty while there is no fish to be had
  void take(Fish& fish);                   // by a touch, with the next barrel
  void rest();                             // the prop is over; the next one goes on with them

 private:
  Fish* find(int64_t id) const;
  void mark(int64_t id, bool locked) const;

  Room& room_;
  std::vector<int64_t> fish_;
  size_t next_ = 0;
};
