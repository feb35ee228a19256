// The state of the player in an "island" tournament. There he plays with life points, which can be
// exchanged for coins, and gets an award at regular intervals.
#pragma once

#include "engine/core/Value.h"

class IslandData {
 public:
  explicit IslandData(const Value& record);

  const Value record;
  double lifePointsPerCoin() const;  // 0 if unknown
  int64_t getCoin() const;           // the value of the life points in coins; -1 if unknown
  bool isHandWin() const { return record["gameresult"] == 1; }
  bool isHandFail() const { return record["gameresult"] == 3; }
  int64_t getNextAwardTime() const;  // seconds until the next award; 0 if there are no awards

 private:
  const int64_t receivedAt_;
};
