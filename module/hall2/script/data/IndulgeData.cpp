#include "module/hall2/script/data/IndulgeData.h"

#include "engine/core/Clock.h"
#include "module/config/config.h"
#include "module/hall2/script/Hall.h"

void IndulgeData::setonlineTime(const Value& notice) {
  times_ = notice;
  const std::string view = reminderView();
  if (!config().onlyFishGame || view.empty()) return;
  hall().removeView(view);  // its text may be out of date
  hall().addView(view);
}

std::string IndulgeData::reminderView() const {
  constexpr int64_t kMillisPerSecond = 1000;
  const int64_t onlineMillis = times_["onlineTime"].toInt();
  if (onlineMillis >= 2 * kMillisPerHour &&
      onlineMillis < 5 * kMillisPerHour + 10 * kMillisPerSecond)
    return "TimeRemindView";
  return onlineMillis >= 5 * kMillisPerHour && times_["antiAddictionTime"].toInt() ? "AlsoTimeView"
                                                                                   : "";
}
