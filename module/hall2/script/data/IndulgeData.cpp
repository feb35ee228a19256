#include "module/hall2/script/data/IndulgeData.h"

#include "engine/core/Clock.h"

std::string IndulgeData::reminderViewName() const {
  constexpr int64_t kMillisPerSecond = 1000;
  const int64_t onlineMillis = playTimes_["onlineTime"].toInt();
  if (onlineMillis >= 2 * kMillisPerHour &&
      onlineMillis < 5 * kMillisPerHour + 10 * kMillisPerSecond)
    return "TimeRemindView";
  return onlineMillis >= 5 * kMillisPerHour && playTimes_["antiAddictionTime"].toInt()
             ? "AlsoTimeView"
             : "";
}
