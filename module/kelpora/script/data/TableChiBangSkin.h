// Wings, kelporaconfig/wings.json, and their levels, wing-levels.json. A player's wings all have
// his one level. Worn, they make every shot dearer by so many percent.
#pragma once

#include "module/kelpora/script/data/Wardrobe.h"

struct Wing : Wearable {
  int prob = 0;           // percent, times the push of the level
  std::string spineName;  // its figure
  float spineScale = 1;
};

struct WingLevel {
  int cost = 0;  // feather stones, from the level before
  int push = 1;
};

class TableChiBangSkin {
 public:
  TableChiBangSkin();
  const std::vector<Wing>& getRecords() const { return records_; }
  const Wing* getRecordBygrowId(int growId) const;  // null when there is none
  std::vector<const Wing*> getOrderChiBang() const;

  int maxLevel() const { return int(levels_.size()); }
  const WingLevel* getUpCost(int level) const;  // from 1; null beyond the last
  int surcharge(int growId, int level) const;   // in percent; 0 without wings

 private:
  std::vector<Wing> records_;
  std::vector<WingLevel> levels_;
};
