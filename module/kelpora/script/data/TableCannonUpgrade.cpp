/*
 * Holds the cannon levels in the order of the file and steps through them as a ring.
 * getHigherLevelRecord() and getLowerLevelRecord() find the neighbour in the table; levelAbove()
 * and levelBelow() call them and then apply the limits of a room. Neighbours are found by
 * position, not by comparing levels, so the rows must be in ascending order.
 */
#include "module/kelpora/script/data/TableCannonUpgrade.h"

#include <algorithm>

#include "module/kelpora/script/data/TableRows.h"

template <>
const Columns<CannonLevel>& columns<CannonLevel>() {
  static const Columns<CannonLevel> all{{"level", &CannonLevel::level},
                                        {"gold", &CannonLevel::rewardGold},
                                        {"oceanStarNum", &CannonLevel::oceanStarNum},
                                        {"costType", &CannonLevel::costType},
                                        {"maxEnergy", &CannonLevel::maxEnergy},
                                        {"gift", &CannonLevel::giftName},
                                        {"awards", &CannonLevel::awards}};
  return all;
}

std::string CannonLevel::giftDesc() const {
  return "解锁" + std::to_string(level) + "倍炮后自动获得";
}

TableCannonUpgrade::TableCannonUpgrade() : records_(readRows<CannonLevel>("cannons")) {
  if (records_.empty()) records_.push_back({.level = 1});  // for getFirstRecord() and others
}

const CannonLevel* TableCannonUpgrade::getRecordByLevel(int level) const {
  return findRow(records_, &CannonLevel::level, level);
}

const CannonLevel& TableCannonUpgrade::getHigherLevelRecord(int level) const {
  const CannonLevel* record = getRecordByLevel(level);
  // record[1] is the next element of the vector. The comparison with back() must come first, since
  // the last record has no element after it.
  return record && record != &records_.back() ? record[1] : records_.front();
}

const CannonLevel& TableCannonUpgrade::getLowerLevelRecord(int level) const {
  const CannonLevel* record = getRecordByLevel(level);
  return record && record != &records_.front() ? record[-1] : records_.back();
}

// With levels 1, 10, 50, 100 and the limits 10 to 50, 10 leads to 50. From 50 the next would be
// 100, above the limit, so 10 follows. From 100 the table wraps to 1, which also gives 10.
int TableCannonUpgrade::levelAbove(int level, int minLevel, int maxLevel) const {
  const int nextLevel = getHigherLevelRecord(level).level;
  return nextLevel > maxLevel || nextLevel <= minLevel ? minLevel : nextLevel;
}

// With the same levels and limits, 50 leads to 10, and 10 leads to 50 because 1 is below the
// minimum. The limit is returned without a lookup in the table.
int TableCannonUpgrade::levelBelow(int level, int minLevel, int maxLevel) const {
  const int nextLevel = getLowerLevelRecord(level).level;
  return nextLevel > maxLevel || nextLevel < minLevel ? maxLevel : nextLevel;
}

int64_t TableCannonUpgrade::getUnlockCount(int fromLevel, int toLevel) const {
  int64_t stoneCount = 0;
  // fromLevel is left out, as already unlocked, and toLevel is included: from 10 to 100 adds the
  // prices of 50 and 100. If toLevel isn't higher, the sum is 0.
  for (const CannonLevel& record : records_)
    if (record.level > fromLevel && record.level <= toLevel) stoneCount += record.oceanStarNum;
  return stoneCount;
}

// Takes the first match in table order, which is the nearest gift only while the rows ascend. A
// gift at exactly this level doesn't count.
const CannonLevel* TableCannonUpgrade::getNextGiftRecord(int level) const {
  const auto found = std::ranges::find_if(records_, [level](const CannonLevel& record) {
    return record.level > level && !record.giftName.empty();
  });
  return found == records_.end() ? nullptr : &*found;
}
