/*
 * Checks how times become text and how calendar days are judged. The first test needs no app: it
 * turns plain numbers of seconds into remaining times. The others run on a started app with a
 * faked server clock, set through one helper, so that their results depend on fixed dates.
 * Timestamps are in seconds, while the clocks are set in milliseconds.
 */
#include <ctime>

#include "engine/core/Clock.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "test/ServerFixture.h"

namespace {

using Time = VQTimeUtil;

TEST(TimeTexts, RemainingTimeHasSeveralStyles) {
  using enum TimeStyle;
  // DaysOrClock keeps the clock up to and including 86400 seconds and changes to days one second
  // later. Hours counts a started half hour as a full one next to days, so 2 days and 1800 seconds
  // give 2 days 1 hour, but 1800 seconds alone give "less than 1 hour".
  const struct {
    TimeStyle style;
    int64_t secondsLeft;
    const char* text;
  } cases[] = {
      {Clock, 3725, "01:02:05"},
      {Clock, 100 * kSecondsPerHour, "100:00:00"},
      {Clock, -1, "00:00:00"},
      {ShortClock, 125, "02:05"},
      {ShortClock, 3725, "01:02:05"},
      {DaysOrClock, kSecondsPerDay, "24:00:00"},
      {DaysOrClock, kSecondsPerDay + 1, "1天"},
      {DaysOrClock, kSecondsPerDay + 3661, "1天1小时"},
      {ThreeUnits, kSecondsPerDay + 3661, "1天01时01分"},
      {ThreeUnits, 3661, "01时01分01秒"},
      {TwoUnits, kSecondsPerDay + 3661, "1天01小时"},
      {TwoUnits, 3661, "01小时01分"},
      {TwoUnits, 61, "01分01秒"},
      {Hours, kSecondsPerDay + 5 * kSecondsPerHour, "1天5小时"},
      {Hours, 2 * kSecondsPerDay + 1800, "2天1小时"},
      {Hours, 1800, "小于1小时"},
      {Rough, kSecondsPerDay, "1天"},
      {Rough, 5 * kSecondsPerHour + 180, "5小时"},
      {Rough, 180, "3分钟"},
      {Rough, 59, "小于1分钟"},
  };
  for (const auto& [style, secondsLeft, text] : cases)
    EXPECT_EQ(timeText(secondsLeft, style), text) << secondsLeft;
}

class TimeDays : public ServerFixture {
 protected:
  TimeDays() { startApp(); }
  // Sets the server's time. The clock of the device is a week behind, and must not be used.
  static void setServerTime(const char* text) {
    const int64_t now = Time::dateToTimestamp(text) * 1000;
    // For "2024-06-10 08:00:00" the device shows June 3, so a method that read the device's clock
    // would get another day and fail.
    setWallMillis(now - 7 * kMillisPerDay);
    Time::setServerTime(now);
  }
};

TEST_F(TimeDays, DatesAreParsedAndFormatted) {
  // This test has set no server time, so the device's clock is expected in its place.
  EXPECT_EQ(Time::getCurrentServerTime(), wallMillis());
  // 1577937600 is 04:00 UTC, so the text is read as UTC+8.
  EXPECT_EQ(Time::dateToTimestamp("2020-01-02 12:00:00"), 1577937600);
  // A date without a time means noon.
  const int64_t noon = Time::dateToTimestamp("2020/1/2");
  EXPECT_EQ(noon, 1577937600);
  EXPECT_EQ(Time::formatDateTimesString(noon), "2020年01月02日 12:00:00");
  EXPECT_EQ(Time::formatDateTimesString(noon, Time::MONTH), "1");
  EXPECT_EQ(Time::formatDateTimesString(noon, Time::DAY), "02");
  EXPECT_EQ(Time::formatDateTimesString(noon, Time::MONTH_DAY_HOUR_MIN), "01月02日12:00");
  EXPECT_EQ(Time::formatDateString2(noon), "2020.01.02");
}

TEST_F(TimeDays, DaysFollowServerTime) {
  setServerTime("2024-05-31 23:00:00");
  advanceClocks(kSecondsPerHour);
  EXPECT_EQ(Time::getCurrentServerDateString(), "2024-06-01")
      << "The server's time must advance with the clock.";
  const std::pair<const char*, bool> days[] = {{"2024-05-31 23:59:59", false},
                                               {"2024-06-01 00:00:00", true},
                                               {"2024-06-01 23:59:59", true},
                                               {"2024-06-02 00:00:00", false},
                                               {"2023-06-01 12:00:00", false}};
  for (const auto& [text, today] : days)
    EXPECT_EQ(Time::checkIsToday(Time::dateToTimestamp(text)), today) << text;
  // The server's clock stands at 00:00:00 here and the count ends at 23:59:59, hence 86399. The
  // loop below sets other times, so this check must come first.
  EXPECT_EQ(Time::getOverTodayLastTime(), kSecondsPerDay - 1);

  // The midday opening includes both of its ends, 12:00:00 and 14:00:00.
  const std::pair<const char*, bool> hours[] = {{"11:59:59", false}, {"12:00:00", true},
                                                {"14:00:00", true},  {"14:00:01", false},
                                                {"18:59:59", false}, {"21:00:00", true}};
  for (const auto& [text, open] : hours) {
    setServerTime((std::string("2024-06-01 ") + text).c_str());
    EXPECT_EQ(Time::checkIsFixedView(), open) << text;
  }
}

TEST_F(TimeDays, DatesAreRelativeToToday) {
  setServerTime("2024-06-10 08:00:00");
  // The first text leaves out the year even for 2023. The note names today, drops the time for
  // days further away, and shows the year if it is another one.
  const struct {
    const char *time, *text, *note;
  } cases[] = {{"2024-06-10 09:05", "09:05", "今天 09:05"},
               {"2024-06-11 09:05", "明天 09:05", "明天 09:05"},
               {"2024-06-08 09:05", "前天 09:05", "前天 09:05"},
               {"2024-06-20 09:05", "20日 09:05", "6月20日"},
               {"2024-07-01 09:05", "7月1日 09:05", "7月1日"},
               {"2023-06-09 09:05", "6月9日 09:05", "2023.6.9"}};
  for (const auto& [time, text, note] : cases) {
    EXPECT_EQ(Time::getTimeString(Time::dateToTimestamp(time)), text);
    EXPECT_EQ(Time::getNoteTimeString(Time::dateToTimestamp(time)), note);
  }
  EXPECT_EQ(Time::getTimeString(Time::dateToTimestamp("2024-06-11 09:05"), true), "明天");
}

}  // namespace
