#include "module/public/script/utils/VQTimeUtil.h"

#include <algorithm>
#include <ctime>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "module/Service.h"

namespace {

struct ServerClock {
  int64_t offsetMillis = 0;  // the device's clock minus the server's
};

std::tm dateOf(int64_t time) {
  const std::time_t seconds = time;
  std::tm date{};
  localtime_r(&seconds, &date);
  return date;
}

std::tm today() { return dateOf(VQTimeUtil::getCurrentSecondInt()); }

std::string format(int64_t time, const char* pattern) {
  const std::tm date = dateOf(time);
  char text[64];
  return {text, std::strftime(text, sizeof text, pattern, &date)};
}

// The number of days from today. Nothing if the date isn't in the current month.
std::optional<int> daysFromToday(const std::tm& date) {
  const std::tm now = today();
  if (date.tm_year != now.tm_year || date.tm_mon != now.tm_mon) return {};
  return date.tm_mday - now.tm_mday;
}

std::string nearDayName(int days) {
  static const char* const kNames[] = {"前天", "昨天", "今天", "明天", "后天"};
  return days >= -2 && days <= 2 ? kNames[days + 2] : "";
}

}  // namespace

// --- The server's clock ---

void VQTimeUtil::setServerTime(int64_t millis) {
  service<ServerClock>().offsetMillis = wallMillis() - std::max<int64_t>(millis, 0);
}

int64_t VQTimeUtil::getCurrentServerTime() {
  return wallMillis() - service<ServerClock>().offsetMillis;
}

// --- Dates ---

std::string VQTimeUtil::formatDateTimesString(int64_t time, DateKind kind) {
  static const char* const kPatterns[] = {
      "%Y年%m月%d日 %H:%M:%S", "%Y年%m月%d日",      "%m月%d日", "%-m", "%d",
      "%m月%d日%H:%M",         "%Y年%m月%d日 %H:%M"};
  return format(time, kPatterns[kind]);
}

std::string VQTimeUtil::formatDateString(int64_t time) { return format(time, "%Y-%m-%d"); }
std::string VQTimeUtil::formatDateString2(int64_t time) { return format(time, "%Y.%m.%d"); }
std::string VQTimeUtil::formatDateTimeStringNoSec(int64_t time) {
  return format(time, "%Y-%m-%d %H:%M");
}
std::string VQTimeUtil::formatDayTimeString(int64_t time) { return format(time, "%H:%M:%S"); }

int64_t VQTimeUtil::dateToTimestamp(std::string_view text) {
  const auto parts = split(text, " ");
  const auto day = split(replaceAll(parts[0], "/", "-"), "-");
  const auto clock = split(parts.size() > 1 ? parts[1] : "12", ":");
  const auto numberAt = [](const std::vector<std::string>& fields, size_t i) {
    return i < fields.size() ? int(toNumber(fields[i])) : 0;
  };
  std::tm date{};
  date.tm_year = numberAt(day, 0) - 1900;
  date.tm_mon = numberAt(day, 1) - 1;
  date.tm_mday = numberAt(day, 2);
  date.tm_hour = numberAt(clock, 0);
  date.tm_min = numberAt(clock, 1);
  date.tm_sec = numberAt(clock, 2);
  date.tm_isdst = -1;
  return std::mktime(&date);
}

std::string VQTimeUtil::getTimeString(int64_t time, bool withoutClock) {
  const auto days = daysFromToday(dateOf(time));
  const std::string clock = format(time, "%H:%M");
  if (days == 0) return clock;
  std::string day = days ? nearDayName(*days) : format(time, "%-m月%-d日");
  if (day.empty()) day = format(time, "%-d日");
  return withoutClock ? day : day + " " + clock;
}

std::string VQTimeUtil::getNoteTimeString(int64_t time) {
  const std::tm date = dateOf(time);
  const auto days = daysFromToday(date);
  const std::string day = days ? nearDayName(*days) : "";
  if (!day.empty()) return day + format(time, " %H:%M");
  return format(time, date.tm_year == today().tm_year ? "%-m月%-d日" : "%Y.%-m.%-d");
}

// --- The current day ---

bool VQTimeUtil::checkIsToday(int64_t time) { return daysFromToday(dateOf(time)) == 0; }

bool VQTimeUtil::checkIsFixedView() {
  const std::tm now = today();
  const int secondOfDay = now.tm_hour * kSecondsPerHour + now.tm_min * 60 + now.tm_sec;
  const auto isBetween = [&](int from, int to) {
    return secondOfDay >= from * kSecondsPerHour && secondOfDay <= to * kSecondsPerHour;
  };
  return isBetween(12, 14) || isBetween(19, 21);
}

int64_t VQTimeUtil::getOverTodayLastTime() {
  std::tm end = today();
  end.tm_hour = 23;
  end.tm_min = end.tm_sec = 59;
  end.tm_isdst = -1;
  return std::mktime(&end) - getCurrentSecondInt();
}
