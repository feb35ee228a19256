/*
 * Loads the wings and their levels, and combines one of each into the surcharge on a shot. A wing
 * is found by its grow id, but a level by its position in the file. Both tables are read once in
 * the constructor.
 */
#include "module/kelpora/script/data/TableChiBangSkin.h"

#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<Wing>& columns<Wing>() {
  static const Columns<Wing> all{{"growId", &Wing::growId},
                                 {"name", &Wing::name},
                                 {"level", &Wing::level},
                                 {"unlockType", &Wing::unlockType},
                                 {"unlockCondition", &Wing::unlockCondition},
                                 {"prob", &Wing::baseSurchargePercent},
                                 {"spineName", &Wing::spineName},
                                 {"spineScale", &Wing::spineScale}};
  return all;
}

template <>
const Columns<WingLevel>& columns<WingLevel>() {
  // There is no column for the level number: the first row is level 1, so inserting or moving a
  // row renumbers the levels after it.
  static const Columns<WingLevel> all{{"cost", &WingLevel::stoneCost},
                                      {"push", &WingLevel::surchargeFactor}};
  return all;
}

TableChiBangSkin::TableChiBangSkin()
    : records_(readRows<Wing>("wings")), levels_(readRows<WingLevel>("wing-levels")) {}

const Wing* TableChiBangSkin::getRecordBygrowId(int growId) const {
  return findRow(records_, &Wing::growId, growId);
}

std::vector<const Wing*> TableChiBangSkin::getOrderChiBang() const {
  return sortedWearables(records_);
}

const WingLevel* TableChiBangSkin::getLevel(int level) const {
  // Level 1 is at index 0. The range check also turns away level 0 and negative levels.
  return level >= 1 && level <= maxLevel() ? &levels_[level - 1] : nullptr;
}

int TableChiBangSkin::surchargePercent(int growId, int level) const {
  const Wing* wing = getRecordBygrowId(growId);
  const WingLevel* wingLevel = getLevel(level);
  // A base of 5 percent with a level factor of 3 gives 15. An unknown wing or level gives 0, which
  // leaves PropShotRules::costFactor() at costMuti.
  return wing && wingLevel ? wing->baseSurchargePercent * wingLevel->surchargeFactor : 0;
}
