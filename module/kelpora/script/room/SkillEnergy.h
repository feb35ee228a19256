// The energy for skills. The player's shots add to it: one point for `coinsPerPoint` coins, up to a
// maximum that depends on his highest cannon level.
#pragma once

#include <cstdint>

class SkillEnergy {
 public:
  int64_t coinsPerPoint = 0;  // 0 if the room gives no energy
  int64_t points = 0;
  int64_t coinRemainder = 0;  // spent coins that don't make a whole point yet

  void addShot(int64_t cost);
  void use(int64_t amount) { points = points > amount ? points - amount : 0; }
  static int64_t maximum();  // 0 before the skills are unlocked
};
