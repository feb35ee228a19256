#include "module/kelpora/script/room/SkillEnergy.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"

int64_t SkillEnergy::maximum() {
  const auto level = data().player.grow(Grow::KELPORA_GROW_GUNMAX);
  const CannonLevel* record = tables().cannons.getRecordByLevel(int(level));
  return record ? record->maxEnergy : 0;
}

void SkillEnergy::shot(int64_t cost) {
  const int64_t full = maximum();
  if (rate <= 0 || energy >= full) return;
  bulletCosts += cost;
  energy += bulletCosts / rate;
  bulletCosts %= rate;
  if (energy < full) return;
  energy = full;
  bulletCosts = 0;
}
