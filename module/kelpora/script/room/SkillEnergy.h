// Own shots gather energy for the skills: a point for so many coins, up to what the highest cannon
// level holds.
#pragma once

#include <cstdint>

class SkillEnergy {
 public:
  int64_t rate = 0;  // coins a point; 0: the room gives none
  int64_t energy = 0;
  int64_t bulletCosts = 0;  // coins that are no whole point yet

  void shot(int64_t cost);
  void use(int64_t amount) { energy = energy > amount ? energy - amount : 0; }
  static int64_t most();  // 0 before the skills are unlocked
};
