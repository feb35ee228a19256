#include "module/game/others/IslandData.h"

#include "module/public/script/utils/VQTimeUtil.h"

IslandData::IslandData(const Value& record)
    : record(record), startTime_(VQTimeUtil::getCurrentSecondInt()) {}

double IslandData::exchangeRate() const {
  if (record["coin"].toInt() > 0) return record["life"].toDouble() / record["coin"].toDouble();
  const double coinsPer10000 = record["exchangerate"].toDouble();
  return coinsPer10000 > 0 ? 10000 / coinsPer10000 : 0;
}

int64_t IslandData::getCoin() const {
  constexpr double kRoundingSlack = 1e-6;  // against rounding errors, which could cost a coin
  const double life = record["life"].toDouble(), rate = exchangeRate();
  return life > 0 && rate > 0 ? int64_t(life / rate + kRoundingSlack) : -1;
}

int64_t IslandData::getNextAwardTime() const {
  const int64_t interval = record["awardtimespan"].toInt();
  if (interval <= 0) return 0;
  const int64_t secondsPassed = VQTimeUtil::getCurrentSecondInt() - startTime_;
  const int64_t secondsLeft = record["nextawardleftsecond"].toInt() - secondsPassed;
  return secondsLeft > 0 ? secondsLeft : interval - (-secondsLeft % interval);
}
