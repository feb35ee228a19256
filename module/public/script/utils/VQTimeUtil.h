// The server's time, and functions to format dates. For durations, see timeText() in Amounts.h.
// Times are seconds since 1970 UTC. Dates are shown in the time zone of the device. "Today" is the
// date of the server's clock in that time zone.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct VQTimeUtil {
  // --- The server's clock. Until the server has sent its time, the clock of the device ---
  static void setServerTime(int64_t millis);
  static int64_t getCurrentServerTime();  // milliseconds
  static double getCurrentSecond() { return double(getCurrentServerTime()) / 1000; }
  static int64_t getCurrentSecondInt() { return getCurrentServerTime() / 1000; }

  // --- Dates ---
  enum DateKind {
    FULL,                     // 2020年01月02日 03:04:05
    YEAR_MONTH_DAY,           // 2020年01月02日
    MONTH_DAY,                // 01月02日
    MONTH,                    // 1
    DAY,                      // 02
    MONTH_DAY_HOUR_MIN,       // 01月02日03:04
    YEAR_MONTH_DAY_HOUR_MIN,  // 2020年01月02日 03:04
  };
  static std::string formatDateTimesString(int64_t unixSeconds, DateKind kind = FULL);
  static std::string formatDateString(int64_t unixSeconds);           // 2020-01-02
  static std::string formatDateString2(int64_t unixSeconds);          // 2020.01.02
  static std::string formatDateTimeStringNoSec(int64_t unixSeconds);  // 2020-01-02 03:04
  static std::string formatDayTimeString(int64_t unixSeconds);        // 03:04:05
  static std::string getCurrentServerDateString() {
    return formatDateString(getCurrentSecondInt());
  }
  // Parses "2020/1/2" or "2020-01-02 03:04:05". Without a time of day, noon is used.
  static int64_t dateToTimestamp(std::string_view text);

  // "明天 03:04"; in another month "2月3日 03:04"; today only "03:04".
  static std::string getTimeString(int64_t unixSeconds, bool withoutTimeOfDay = false);
  // "今天 03:04" up to two days from today in this month; "2月3日" in this year; otherwise
  // "2019.2.3".
  static std::string getNoteTimeString(int64_t unixSeconds);

  // --- The current day ---
  static bool checkIsToday(int64_t unixSeconds);
  static bool checkIsFixedView();         // the hours of the timed gifts: 12 to 14 and 19 to 21
  static int64_t getOverTodayLastTime();  // seconds until 23:59:59
};

// Races and their popups begin on the minute. Returns the seconds until the server's clock reaches
// a minute that is a multiple of `intervalMinutes`.
int secondsToNextInterval(int intervalMinutes);
int64_t secondsToNextDay();

// When the timed gift can be claimed: today's first period until it ends, then the second.
std::string timedGiftPeriodText();
