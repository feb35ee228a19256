// Wings, kelporaconfig/wings.json, and their levels, wing-levels.json. All wings of a player have
// the same level. Equipped wings increase the cost of each shot.
#pragma once

#include "module/kelpora/script/data/Wardrobe.h"

struct Wing : Wearable {
  // The increase in percent, multiplied by surchargeFactor of the level.
  int baseSurchargePercent = 0;
  std::string spineName;  // its figure
  float spineScale = 1;
};

struct WingLevel {
  int stoneCost = 0;  // feather stones for this level
  int surchargeFactor = 1;
};

class TableChiBangSkin {
 public:
  TableChiBangSkin();
  const std::vector<Wing>& getRecords() const { return records_; }
  const Wing* getRecordBygrowId(int growId) const;  // null if there is none
  std::vector<const Wing*> getOrderChiBang() const;

  int maxLevel() const { return int(levels_.size()); }
  const WingLevel* getLevel(int level) const;         // starts with 1; null after the last one
  int surchargePercent(int growId, int level) const;  // 0 without wings

 private:
  std::vector<Wing> records_;
  std::vector<WingLevel> levels_;
};
