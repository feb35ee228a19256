/*
 * Answers what a seated player owns, what his shots cost and how fast his gun fires. Coins and
 * items branch on isSelf: the player's own seat goes through to the lobby's data, the others use
 * purse_ and itemCounts_. So isSelf must be set before anything is stored, as
 * RoomData::giveSeatToPlayer() does. Costs and the firing interval combine the fields of the gun
 * with the tables of skins and wings.
 */
#include "module/kelpora/script/room/SeatRecord.h"

#include <algorithm>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/data/TableCannonSkill.h"
#include "module/kelpora/script/data/TableCannonSkin.h"
#include "module/kelpora/script/data/TableChiBangSkin.h"
#include "module/kelpora/script/data/Tables.h"

int64_t SeatRecord::itemCount(int growId) const {
  if (isSelf) return data().player.count(growId);
  const auto found = itemCounts_.find(growId);
  return found == itemCounts_.end() ? 0 : found->second;
}

void SeatRecord::setItemCount(int growId, int64_t count) {
  if (!isSelf)
    itemCounts_[growId] = count;
  else if (growId != Grow::GOLD)  // gold is in the purse
    data().player.setGrows(Value::list({{{"growId", growId}, {"value", count}}}));
}

HeldBackWin SeatRecord::addWonItem(int growId, int64_t count) {
  if (growId == Grow::GOLD) return {};
  if (!isSelf) {
    setItemCount(growId, itemCount(growId) + count);
    return {};
  }
  data().player.addGrow(growId, count);
  // A timed item has nothing to hold back, so the returned win is empty.
  return data().csv.checkItemIsTimeProp(growId) ? HeldBackWin()
                                                : data().player.holdBack(growId, count);
}

Purse& SeatRecord::purse() { return isSelf ? data().player.purse(Grow::GOLD) : purse_; }

int SeatRecord::reportedOrCurrentLevel(int64_t reportedLevel) const {
  return reportedLevel > 0 ? int(reportedLevel) : std::max(1, cannonLevel);
}

double SeatRecord::shotCostFactor(int propId) const {
  const int surcharge = tables().wings.surchargePercent(wing.id, wing.level);
  return tables().skins.skinOrDefault(skinId).shotRules(propId).costFactor(surcharge);
}

int64_t SeatRecord::shotCost(int propId) const {
  // Fractions of a coin are rounded up: level 5 with power 1 and factor 1.5 gives 7.5, so the shot
  // costs 8.
  return roundedUp(cannonLevel * cannonPower * shotCostFactor(propId));
}

double SeatRecord::fireInterval() const {
  constexpr double kNormalInterval = 0.2;
  const int skinBonusPercent =
      tables().skins.skinOrDefault(skinId).shotRules(runningPropId).fireFrequencyAddedPercent;
  // The bonuses multiply: 100 % from the skin halves 0.2 s to 0.1 s, and 25 % from a race then
  // gives 0.08 s.
  return kNormalInterval * 100 / (100 + skinBonusPercent) * 100 / (100 + fireRateBonusPercent);
}

bool SeatRecord::canPaySkill(int skillId) const {
  const EnergySkill* skill = tables().energySkills.getRecordById(skillId);
  // An unknown skill can't be paid.
  return skill && purse().amount() >= int64_t(cannonLevel) * skill->costFishcoin;
}
