/*
 * Reads the player levels and finds the row of a level by its position, not by lv, so the rows
 * must be in order from level 1 without gaps.
 */
#include "module/kelpora/script/data/TableUpgradeData.h"

#include <algorithm>

#include "module/kelpora/script/utils/Rows.h"

template <>
const Columns<PlayerLevel>& columns<PlayerLevel>() {
  static const Columns<PlayerLevel> all{{"lv", &PlayerLevel::lv},
                                        {"expNeed", &PlayerLevel::expNeed},
                                        {"expTotal", &PlayerLevel::expTotal}};
  return all;
}

TableUpgradeData::TableUpgradeData() : records_(readRows<PlayerLevel>("levels")) {
  // at() needs at least one row: std::clamp is undefined if the upper bound is below the lower
  // one.
  if (records_.empty()) records_.emplace_back();
}

const PlayerLevel& TableUpgradeData::at(int level) const {
  // With 60 rows, level 0 gives index 0 and level 75 gives index 59.
  return records_[std::clamp<int>(level, 1, int(records_.size())) - 1];
}
