#include "module/hall2/script/data/IndulgeData.h"

#include "engine/core/Clock.h"
#include "module/config/config.h"
#include "module/hall2/script/Hall.h"

void IndulgeData::setonlineTime(const Value& push) {
  time_ = push;
  const std::string view = reminder();
  if (!config().onlyFishGame || view.empty()) return;
  hall().removeView(view);  // its text may be out of date
  hall().addView(view);
}

std::string IndulgeData::reminder() const {
  constexpr int64_t kSecond = 1000;
  const int64_t online = time_["onlineTime"].toInt();
  if (online >= 2 * kMillisPerHour && online < 5 * kMillisPerHour + 10 * kSecond)
    return "TimeRemindView";
  return online >= 5 * kMillisPerHour && time_["antiAddictionTime"].toInt() ? "AlsoTimeView" : "";
}
