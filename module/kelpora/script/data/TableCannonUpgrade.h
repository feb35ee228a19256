// The ladder of cannon levels, kelporaconfig/cannons.json. A level is what one shot costs; each is
// unlocked after the one below it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Value.h"

struct CannonLevel {
  int level = 0;
  int64_t gold = 0;          // comes with it
  int64_t oceanStarNum = 0;  // what it costs, in ocean stars
  int costType = 0;          // 1: in sea-eagle stones instead
  int maxEnergy = 0;         // of the energy skills

  // Comes with it, too: a name and its items.
  std::string gift;
  Value awards;
  std::string giftDesc() const;
};

class TableCannonUpgrade {
 public:
  TableCannonUpgrade();

  const std::vector<CannonLevel>& records() const { return records_; }
  const CannonLevel& getFirstRecord() const { return records_.front(); }
  const CannonLevel& getLastRecord() const { return records_.back(); }
  const CannonLevel* getRecordByLevel(int level) const;  // null: no step of the ladder

  // The next step; round from one end to the other, where a level that is no step lands, too.
  const CannonLevel& getHigherLevelRecord(int level) const;
  const CannonLevel& getLowerLevelRecord(int level) const;

  // Where the plus and minus buttons lead within a room's limits.
  int above(int level, int least, int most) const;
  int below(int level, int least, int most) const;

  int64_t getUnlockCount(int from, int to) const;         // the costs of all steps on the way
  const CannonLevel* getNextGiftRecord(int level) const;  // null: no gift above it

 private:
  std::vector<CannonLevel> records_;
};
