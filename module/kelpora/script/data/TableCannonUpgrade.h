// The levels of cannons, kelporaconfig/cannons.json. The level is the cost of a shot. The player
// unlocks them one after the other.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Value.h"

struct CannonLevel {
  int level = 0;
  int64_t rewardGold = 0;    // a reward for unlocking it
  int64_t oceanStarNum = 0;  // the price, in stones (强化石, KVOR_OCEAN_STAR_ID)
  int costType = 0;          // 1: the price is in sea-eagle stones instead
  int maxEnergy = 0;         // for energy skills

  // Further rewards: the name of a gift, and its items.
  std::string giftName;
  Value awards;
  std::string giftDesc() const;
};

class TableCannonUpgrade {
 public:
  TableCannonUpgrade();

  const std::vector<CannonLevel>& records() const { return records_; }
  const CannonLevel& getFirstRecord() const { return records_.front(); }
  const CannonLevel& getLastRecord() const { return records_.back(); }
  const CannonLevel* getRecordByLevel(int level) const;  // null if there is no such level

  // The next higher and the next lower level. After the last level follows the first, and the other
  // way round. An unknown level is treated like the end of the table.
  const CannonLevel& getHigherLevelRecord(int level) const;
  const CannonLevel& getLowerLevelRecord(int level) const;

  // The next level for the plus and minus buttons, within a room's limits. After the highest level
  // follows the lowest, and the other way round.
  int levelAbove(int level, int minLevel, int maxLevel) const;
  int levelBelow(int level, int minLevel, int maxLevel) const;

  int64_t getUnlockCount(int fromLevel, int toLevel) const;  // the stones for all levels in between
  const CannonLevel* getNextGiftRecord(int level) const;     // null if there is none

 private:
  std::vector<CannonLevel> records_;
};
