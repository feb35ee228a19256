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

int64_t SeatRecord::item(int growId) const {
  if (isSelf || growId == Grow::KVOR_BOSS_STL_BOX_ID) return data().player.grow(growId);
  const auto found = itemData_.find(growId);
  return found == itemData_.end() ? 0 : found->second;
}

void SeatRecord::setItem(int growId, int64_t count) {
  if (!isSelf)
    itemData_[growId] = count;
  else if (growId != Grow::GOLD)  // gold is in the purse
    data().player.setGrows(Value::list({{{"growId", growId}, {"value", count}}}));
}

Hold SeatRecord::addWonItem(int growId, int64_t count) {
  if (growId == Grow::GOLD) return {};
  if (!isSelf) {
    setItem(growId, item(growId) + count);
    return {};
  }
  data().player.addGrow(growId, count);
  return data().csv.checkItemIsTimeProp(growId) ? Hold() : data().player.hold(growId, count);
}

Purse& SeatRecord::purse() { return isSelf ? data().player.purse(Grow::GOLD) : purse_; }

int SeatRecord::levelOf(int64_t reported) const {
  return reported > 0 ? int(reported) : std::max(1, cannonLevel);
}

double SeatRecord::shotMultiple(int prop) const {
  const int surcharge = tables().wings.surcharge(wing.id, wing.level);
  return tables().skins.equipped(skinId).shots(prop).multiple(surcharge);
}

int64_t SeatRecord::shotCost(int prop) const {
  return roundedUp(cannonLevel * cannonPower * shotMultiple(prop));
}

double SeatRecord::fireInterval() const {
  constexpr double kNormalInterval = 0.2;
  const int fasterPercent =
      tables().skins.equipped(skinId).shots(runningProp).fireFrequencyAddedPercent;
  return kNormalInterval * 100 / (100 + fasterPercent) * 100 / (100 + fireBonus);
}

bool SeatRecord::canPaySkill(int skillId) const {
  const EnergySkill* skill = tables().skills.getRecordById(skillId);
  return skill && purse().amount() >= int64_t(cannonLevel) * skill->costFishcoin;
}
