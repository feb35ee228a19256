/*
 * Loads the cannon skins and answers which skin, and which shot rules, apply. The constructor
 * reads the rows through the two column lists below, and the lookups then work on records_ without
 * changing it. Pointers and references to skins point into that vector, so they must not outlive
 * the table.
 */
#include "module/kelpora/script/data/TableCannonSkin.h"

#include <cmath>

#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<PropShotRules>& columns<PropShotRules>() {
  // Built at the first call and then shared. A new field of PropShotRules needs a line here,
  // otherwise the JSON can't set it.
  static const Columns<PropShotRules> all{
      {"fireFrequencyAddedPercent", &PropShotRules::fireFrequencyAddedPercent},
      {"ghostNum", &PropShotRules::ghostNum},
      {"passThroughNum", &PropShotRules::passThroughNum},
      {"costMuti", &PropShotRules::costMuti},
      {"DeadProb", &PropShotRules::DeadProb}};
  return all;
}

template <>
const Columns<CannonSkin>& columns<CannonSkin>() {
  using Skin = CannonSkin;
  // "lock" and "fury" each fill a whole PropShotRules, with the column names listed above.
  // "skillcut" is the factor for prop prices.
  static const Columns<Skin> all{{"growId", &Skin::growId},
                                 {"name", &Skin::name},
                                 {"level", &Skin::level},
                                 {"unlockType", &Skin::unlockType},
                                 {"unlockCondition", &Skin::unlockCondition},
                                 {"spineName", &Skin::spineName},
                                 {"bodyScale", &Skin::bodyScale},
                                 {"seatName", &Skin::seatName},
                                 {"seatScale", &Skin::seatScale},
                                 {"gameSeatAddPos", &Skin::gameSeatAddPos},
                                 {"gamePaoAddPos", &Skin::gamePaoAddPos},
                                 {"bulletImage", &Skin::bulletImage},
                                 {"violentBulletImage", &Skin::violentBulletImage},
                                 {"bulletScale", &Skin::bulletScale},
                                 {"bombAnim", &Skin::bombAnim},
                                 {"bombScale", &Skin::bombScale},
                                 {"bombFrameSpeed", &Skin::bombFrameSpeed},
                                 {"fireSound", &Skin::fireSound},
                                 {"skillcut", &Skin::propPriceFactor},
                                 {"autoLock", &Skin::autoLock},
                                 {"lock", &Skin::lockShotRules},
                                 {"fury", &Skin::furyShotRules}};
  return all;
}

// The small subtraction keeps floating-point noise from costing an extra coin: 100 * 1.1 is
// slightly more than 110 as a double and would become 111, but gives 110 here. A real fraction
// still rounds up, 110.2 to 111.
int64_t roundedUp(double price) { return std::llround(std::ceil(price - 1e-6)); }

const PropShotRules& CannonSkin::shotRules(int activePropId) const {
  // Static because the function returns a reference, which must stay valid after the call. Its
  // default values make costFactor(0) equal to 1.
  static const PropShotRules kPlainShotRules;
  if (activePropId == KelporaDef::ItemID::Prop_Lock) return lockShotRules;
  return activePropId == KelporaDef::ItemID::Prop_Violent ? furyShotRules : kPlainShotRules;
}

TableCannonSkin::TableCannonSkin() : records_(readRows<CannonSkin>("skins")) {
  // A default skin keeps the list from being empty, because skinOrDefault() calls front().
  if (records_.empty()) records_.emplace_back();
}

const CannonSkin* TableCannonSkin::getRecordById(int growId) const {
  return findRow(records_, &CannonSkin::growId, growId);
}

// An unknown id gives the first row of the file, so the order of skins.json decides which skin is
// the default.
const CannonSkin& TableCannonSkin::skinOrDefault(int growId) const {
  const CannonSkin* skin = getRecordById(growId);
  return skin ? *skin : records_.front();
}

std::vector<const CannonSkin*> TableCannonSkin::getOrderCannon() const {
  return sortedWearables(records_);
}
