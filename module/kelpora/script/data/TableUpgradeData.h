// What each player level takes, kelporaconfig/levels.json.
#pragma once

#include <cstdint>
#include <vector>

struct PlayerLevel {
  int lv = 0;
  int64_t expNeed = 0, expTotal = 0;
};

class TableUpgradeData {
 public:
  TableUpgradeData();
  // Beyond the last level as for the last, before the first as for the first.
  int64_t getExpNeedByLv(int level) const { return at(level).expNeed; }
  int64_t getExpTotalByLv(int level) const { return at(level).expTotal; }

 private:
  const PlayerLevel& at(int level) const;

  std::vector<PlayerLevel> records_;
};
