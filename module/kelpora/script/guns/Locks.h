// The fish that the player's gun is locked on while a prop is active, one for each barrel. If a
// fish is out of reach, its barrel takes the best other one, see FishField::bestLockTargets.
#pragma once

#include <cstdint>
#include <vector>

class Fish;
class Room;

class Locks {
 public:
  explicit Locks(Room& room) : room_(room) {}

  std::vector<Fish*> chooseFish(size_t barrelCount);  // empty if there are no fish
  void lockOn(Fish& fish);  // the player has touched this fish: the next barrel takes it
  void pause();             // the prop has ended; the next one continues with the same fish

 private:
  Fish* findInReach(int64_t id) const;
  void setLocked(int64_t id, bool isLocked) const;

  Room& room_;
  std::vector<int64_t> fishIdsByBarrel_;
  size_t nextBarrel_ = 0;
};
