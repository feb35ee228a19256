// A player's gun as the room sees it: base, wings, barrels and the plate with its level. Whoever
// sits above has it upside down. Its angles are those on screen, as the Sight counts them.
#pragma once

#include <vector>

#include "engine/scene/Node.h"
#include "module/kelpora/script/room/SeatRecord.h"

class Skeleton;

class Gun : public Node {
 public:
  explicit Gun(bool isBelow);

  void show(const SeatRecord& player, int level);  // as he has it now
  void showTitle(const SeatRecord& player);        // who has just sat down, for a moment
  // In place of barrels and wings; a super weapon takes the whole foot. None: they are back.
  void arm(const SeatRecord::Weapon& weapon);
  void turn(float degrees, size_t barrel = 0);
  void kick(size_t barrel = 0);  // as a shot leaves

  void nod();                 // to a tap on it
  void celebrate(int level);  // that he has unlocked

  float degrees(size_t barrel = 0) const;
  size_t barrels() const { return barrels_.size(); }

 private:
  struct Looks {
    int skin = 0, wing = 0, prop = 0;
    size_t barrels = 0;
    bool operator==(const Looks&) const = default;
  };
  void dress(const Looks& looks);
  void showCircle(int prop);
  void clearMuzzle();

  const bool isBelow_;
  Looks looks_;
  SeatRecord::Weapon weapon_;
  Ref<Node> figure_;
  std::vector<Ref<Skeleton>> barrels_;
};
