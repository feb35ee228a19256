#include "module/game/others/IslandData.h"

#include "module/public/script/utils/VQTimeUtil.h"

IslandData::IslandData(const Value& record)
    : record(record), startTime_(VQTimeUtil::getCurrentSecondInt()) {}

double IslandData::exchangeRate() const {
  if (record["coin"].toInt() > 0) return record["life"].toDouble() / record["coin"].toDouble();
  const double each = record["exchangerate"].toDouble();
  return each > 0 ? 10000 / each : 0;
}

int64_t IslandData::getCoin() const {
  constexpr double kRounding = 1e-6;  // against rounding errors, which could cost a coin
  const double life = record["life"].toDouble(), rate = exchangeRate();
  return life > 0 && rate > 0 ? int64_t(life / rate + kRounding) : -1;
}

int64_t IslandData::getNextAwardTime() const {
  const int64_t span = record["awardtimespan"].toInt();
  if (span <= 0) return 0;
  const int64_t passed = VQTimeUtil::getCurrentSecondInt() - startTime_;
  const int64_t left = record["nextawardleftsecond"].toInt() - passed;
  return left > 0 ? left : span - (-left % span);
}
