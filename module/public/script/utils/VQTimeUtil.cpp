/*
 * Estimates the server's time and derives dates, texts and countdowns from it. setServerTime()
 * stores how far the device's clock is ahead, and everything about "now" subtracts that offset
 * again; until the first call it is 0 and the device's clock counts. Dates are split into fields
 * in the local time zone, so "today" and midnight follow that zone. Most texts go through
 * format(), and the relative ones first ask for the distance in days.
 */
#include "module/public/script/utils/VQTimeUtil.h"

#include <algorithm>
#include <ctime>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "module/Service.h"

namespace {

struct ServerClock {
  // If the device shows 1,000,000 and the server 995,000, this is 5,000. It is negative if the
  // device is behind.
  int64_t offsetMillis = 0;  // the device's clock minus the server's
  bool hasWarned = false;
};

std::tm dateOf(int64_t unixSeconds) {
  const std::time_t seconds = unixSeconds;
  std::tm date{};
  localtime_r(&seconds, &date);
  return date;
}

std::tm localServerTime() { return dateOf(VQTimeUtil::getCurrentSecondInt()); }

std::string format(int64_t unixSeconds, const char* pattern) {
  const std::tm date = dateOf(unixSeconds);
  char text[64];
  // strftime() returns the length, or 0 if the text doesn't fit into the buffer, which gives an
  // empty string.
  return {text, std::strftime(text, sizeof text, pattern, &date)};
}

// The number of days from today. Nothing if the date isn't in the current month.
std::optional<int> daysFromTodayInThisMonth(const std::tm& date) {
  const std::tm now = localServerTime();
  // Days of the month can only be subtracted within one month. On 1 May, 30 April therefore has no
  // distance, although it is yesterday.
  if (date.tm_year != now.tm_year || date.tm_mon != now.tm_mon) return {};
  return date.tm_mday - now.tm_mday;
}

std::string nearDayName(int dayOffset) {
  static const char* const kNames[] = {"前天", "昨天", "今天", "明天", "后天"};
  // An offset of -2 is index 0 and 2 is index 4. Days farther away have no name, and the callers
  // then write a date.
  return dayOffset >= -2 && dayOffset <= 2 ? kNames[dayOffset + 2] : "";
}

}  // namespace

// --- The server's clock ---

void VQTimeUtil::setServerTime(int64_t millis) {
  constexpr int64_t kYear2000Millis = 946'684'800'000;
  auto& clock = service<ServerClock>();
  clock.offsetMillis = wallMillis() - std::max<int64_t>(millis, 0);
  // A time in seconds, such as 1,700,000,000, is far below the limit. The flag is set only when
  // the warning is due, so it appears once.
  if (millis < kYear2000Millis && !std::exchange(clock.hasWarned, true))
    logWarn("systemTime %lld is before 2000: it must be in milliseconds", (long long)millis);
}

int64_t VQTimeUtil::getCurrentServerTime() {
  return wallMillis() - service<ServerClock>().offsetMillis;
}

// --- Dates ---

std::string VQTimeUtil::formatDateTimesString(int64_t unixSeconds, DateKind kind) {
  // The kind is used as the index, so the order must match the values of DateKind.
  static const char* const kPatterns[] = {
      "%Y年%m月%d日 %H:%M:%S", "%Y年%m月%d日",      "%m月%d日", "%-m", "%d",
      "%m月%d日%H:%M",         "%Y年%m月%d日 %H:%M"};
  return format(unixSeconds, kPatterns[kind]);
}

std::string VQTimeUtil::formatDateString(int64_t unixSeconds) {
  return format(unixSeconds, "%Y-%m-%d");
}
std::string VQTimeUtil::formatDateString2(int64_t unixSeconds) {
  return format(unixSeconds, "%Y.%m.%d");
}
std::string VQTimeUtil::formatDateTimeStringNoSec(int64_t unixSeconds) {
  return format(unixSeconds, "%Y-%m-%d %H:%M");
}
std::string VQTimeUtil::formatDayTimeString(int64_t unixSeconds) {
  return format(unixSeconds, "%H:%M:%S");
}

int64_t VQTimeUtil::dateToTimestamp(std::string_view text) {
  const auto dateAndTime = split(text, " ");
  const auto dateFields = split(replaceAll(dateAndTime[0], "/", "-"), "-");
  // A date without a time means noon: "2024/5/1" is read as 2024-5-1 12:00:00.
  const auto timeFields = split(dateAndTime.size() > 1 ? dateAndTime[1] : "12", ":");
  const auto numberAt = [](const std::vector<std::string>& fields, size_t i) {
    return i < fields.size() ? int(toNumber(fields[i])) : 0;
  };
  std::tm date{};
  // std::tm counts years from 1900 and months from 0, so May 2024 is 124 and 4.
  date.tm_year = numberAt(dateFields, 0) - 1900;
  date.tm_mon = numberAt(dateFields, 1) - 1;
  date.tm_mday = numberAt(dateFields, 2);
  date.tm_hour = numberAt(timeFields, 0);
  date.tm_min = numberAt(timeFields, 1);
  date.tm_sec = numberAt(timeFields, 2);
  // Lets mktime() find out whether summer time applies on that date. With a fixed 0, the result
  // could be an hour off.
  date.tm_isdst = -1;
  return std::mktime(&date);
}

std::string VQTimeUtil::getTimeString(int64_t unixSeconds, bool withoutTimeOfDay) {
  const auto dayOffset = daysFromTodayInThisMonth(dateOf(unixSeconds));
  const std::string timeOfDay = format(unixSeconds, "%H:%M");
  // Today shows the time even if withoutTimeOfDay is set, since there is no day to show instead.
  if (dayOffset == 0) return timeOfDay;
  // On the 15th, the 14th at 08:05 becomes "昨天 08:05", the 3rd "3日 08:05", and a day in another
  // month gets its month too.
  std::string day = dayOffset ? nearDayName(*dayOffset) : format(unixSeconds, "%-m月%-d日");
  if (day.empty()) day = format(unixSeconds, "%-d日");
  return withoutTimeOfDay ? day : day + " " + timeOfDay;
}

std::string VQTimeUtil::getNoteTimeString(int64_t unixSeconds) {
  const std::tm date = dateOf(unixSeconds);
  const auto dayOffset = daysFromTodayInThisMonth(date);
  const std::string day = dayOffset ? nearDayName(*dayOffset) : "";
  // Only the near days show a time, today included. Older notes show just the date, with the year
  // if it isn't the current one.
  if (!day.empty()) return day + format(unixSeconds, " %H:%M");
  return format(unixSeconds,
                date.tm_year == localServerTime().tm_year ? "%-m月%-d日" : "%Y.%-m.%-d");
}

// --- The current day ---

bool VQTimeUtil::checkIsToday(int64_t unixSeconds) {
  // A date in another month gives an empty optional, which isn't equal to 0.
  return daysFromTodayInThisMonth(dateOf(unixSeconds)) == 0;
}

bool VQTimeUtil::checkIsFixedView() {
  const std::tm now = localServerTime();
  const int secondOfDay = now.tm_hour * kSecondsPerHour + now.tm_min * 60 + now.tm_sec;
  const auto isBetween = [&](int fromHour, int toHour) {
    // Both ends belong to the period: 14:00:00 still counts, 14:00:01 doesn't.
    return secondOfDay >= fromHour * kSecondsPerHour && secondOfDay <= toHour * kSecondsPerHour;
  };
  return isBetween(12, 14) || isBetween(19, 21);
}

int64_t VQTimeUtil::getOverTodayLastTime() {
  std::tm end = localServerTime();
  end.tm_hour = 23;
  end.tm_min = end.tm_sec = 59;
  end.tm_isdst = -1;
  // Counts to 23:59:59, so the result is 0 in the last second of the day. secondsToNextDay()
  // counts to midnight, one second more.
  return std::mktime(&end) - getCurrentSecondInt();
}

int secondsToNextInterval(int intervalMinutes) {
  const std::tm now = localServerTime();
  // At 10:07:20 with 15 minutes, this is 8 * 60 - 20 = 460 seconds, up to 10:15:00. Exactly at
  // 10:15:00 it is 900, not 0. The interval must not be 0, and the steps run on evenly into the
  // next hour only if it divides 60.
  return (intervalMinutes - now.tm_min % intervalMinutes) * 60 - now.tm_sec;
}

int64_t secondsToNextDay() {
  std::tm nextDay = localServerTime();
  // The day may become 32; mktime() turns 32 January into 1 February.
  ++nextDay.tm_mday;
  nextDay.tm_hour = nextDay.tm_min = nextDay.tm_sec = 0;
  nextDay.tm_isdst = -1;
  return std::mktime(&nextDay) - VQTimeUtil::getCurrentSecondInt();
}

std::string timedGiftPeriodText() {
  // The same periods as in checkIsFixedView(). From 14:00 on it names the evening one, even after
  // 21:00.
  return localServerTime().tm_hour < 14 ? "12:00-14:00" : "19:00-21:00";
}
