/*
 * Derives exchange values and award times from one record, counting time from its construction.
 */
#include "module/game/others/IslandData.h"

#include "module/public/script/utils/VQTimeUtil.h"

IslandData::IslandData(const Value& record)
    : record(record), receivedAt_(VQTimeUtil::getCurrentSecondInt()) {}

double IslandData::lifePointsPerCoin() const {
  if (record["coin"].toInt() > 0) return record["life"].toDouble() / record["coin"].toDouble();
  const double coinsPer10000LifePoints = record["exchangerate"].toDouble();
  // A rate of 400 gives 10000 / 400 = 25 life points for a coin.
  return coinsPer10000LifePoints > 0 ? 10000 / coinsPer10000LifePoints : 0;
}

int64_t IslandData::getCoin() const {
  constexpr double kRoundingTolerance = 1e-6;  // against rounding errors, which could cost a coin
  const double life = record["life"].toDouble(), lifePerCoin = lifePointsPerCoin();
  return life > 0 && lifePerCoin > 0 ? int64_t(life / lifePerCoin + kRoundingTolerance) : -1;
}

int64_t IslandData::getNextAwardTime() const {
  const int64_t intervalSeconds = record["awardtimespan"].toInt();
  if (intervalSeconds <= 0) return 0;
  const int64_t elapsedSeconds = VQTimeUtil::getCurrentSecondInt() - receivedAt_;
  const int64_t secondsLeft = record["nextawardleftsecond"].toInt() - elapsedSeconds;
  // Once the first award is due, the intervals repeat. With an interval of 60, 10 seconds left on
  // arrival and 75 elapsed, secondsLeft is -65, and the result is 60 - 5 = 55.
  return secondsLeft > 0 ? secondsLeft : intervalSeconds - (-secondsLeft % intervalSeconds);
}
