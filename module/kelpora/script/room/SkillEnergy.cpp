/*
 * Turns the coins spent on shots into whole points and carries the rest over to the next shot.
 */
#include "module/kelpora/script/room/SkillEnergy.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/TableCannonUpgrade.h"
#include "module/kelpora/script/data/Tables.h"

int64_t SkillEnergy::maximum() {
  const auto level = data().player.count(Grow::KELPORA_GROW_GUNMAX);
  const CannonLevel* record = tables().cannons.getRecordByLevel(int(level));
  return record ? record->maxEnergy : 0;
}

void SkillEnergy::addShot(int64_t cost) {
  const int64_t maxEnergy = maximum();
  if (coinsPerPoint <= 0 || points >= maxEnergy) return;
  coinRemainder += cost;
  // With 100 coins per point and 70 left over, a shot for 250 adds 3 points and leaves 20.
  points += coinRemainder / coinsPerPoint;
  coinRemainder %= coinsPerPoint;
  if (points < maxEnergy) return;
  points = maxEnergy;
  coinRemainder = 0;
}
