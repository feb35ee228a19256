// A tournament's island: the player plays on a life total that is worth coins, and is given
// something every so often.
#pragma once

#include "engine/core/Value.h"

class IslandData {
 public:
  explicit IslandData(const Value& record);

  const Value record;
  double exchangeRate() const;  // life for a coin; 0 when nobody said so
  int64_t getCoin() const;      // -1 when that cannot be told
  bool isHandWin() const { return record["gameresult"] == 1; }
  bool isHandFail() const { return record["gameresult"] == 3; }
  int64_t getNextAwardTime() const;  // the seconds left; 0 without awards

 private:
  const int64_t startTime_;
};
