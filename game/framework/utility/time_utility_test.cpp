/*
 * Checks day changes, parsing, display and comparisons against fixed moments, mostly one second to
 * either side of a border. Only the display test depends on the device's time zone, so it sets TZ
 * itself.
 */
#include "game/framework/utility/time_utility.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include "engine/log.h"

namespace HXBase::Utility::TimeUtility {
namespace {
Date At(const char* text, int offset = 0) { return Date::Parse(text, offset).value(); }

TEST(TimeUtility, CountsDaysInJapan) {
  // 15:00 UTC is midnight in Japan, where 2 March begins.
  const int64_t midnight = At("2019-03-01 15:00:00").seconds;
  EXPECT_TRUE(IsChangeDate(midnight - 1, midnight, 0));
  // With days that begin at 05:00, both moments still belong to 1 March.
  EXPECT_FALSE(IsChangeDate(midnight - 1, midnight, 5 * Hour));
  EXPECT_TRUE(IsChangeDate(midnight + 5 * Hour - 1, midnight + 5 * Hour, 5 * Hour));
  EXPECT_FALSE(IsChangeDate(0, midnight, 0));
  EXPECT_EQ(GetDateTime(midnight, "yyyy/MM/dd HH:mm:ss"), "2019/03/02 00:00:00");
  // Both parts are 0: negative times are raised to 0, and 86,399 seconds are one short of a day.
  EXPECT_EQ(GetElapsedTimeToDay(-5) + GetElapsedTimeToDay(86'399), 0);
  EXPECT_EQ(GetElapsedTimeToDay(86'400), 1);
}

TEST(TimeUtility, ReadsTextsAndHasAnswersWithoutOne) {
  EXPECT_EQ(EndTime, At("2038-01-19"));
  EXPECT_EQ(GetStringToDateTime("", "close"), EndTime);
  EXPECT_EQ(GetStringToDateTime(" ", "open"), EpochTime);
  EXPECT_EQ(GetStringToDateTime(" 2019/03/01 1:02:03 ", "close"), At("2019-03-01 01:02:03"));
  EXPECT_ANY_THROW(GetStringToDateTime("soon", "close"));
  EXPECT_EQ(GetStringToDateTimeHeader("Fri, 01 Mar 2019 12:00:00 GMT"), At("2019-03-01 12:00:00"));
  EXPECT_EQ(GetDateTimeToMasterData("\xFF", "end_time"), EndTime);
  EXPECT_EQ(GetDateTimeToMasterData("", "start_time"), EpochTime);
}

TEST(TimeUtility, ShowsTimesOfTheDevice) {
  setenv("LC_ALL", "C", 1);
  // POSIX zones count westward, so JST-9 lies nine hours east of Greenwich and EST5 five hours
  // west. tzset makes the C library read the variable again.
  setenv("TZ", "JST-9", 1);
  tzset();
  EXPECT_EQ(GetStringToISO8601("2019-03-01 12:00:00"), "2019-03-01T12:00:00+0900");
  // 19 characters for date and time, and 5 for the offset.
  EXPECT_EQ(GetStringToISO8601("").size(), 24u);
  setenv("TZ", "EST5", 1);
  tzset();
  // 05:00 UTC is midnight at -5 hours, which the 12-hour clock shows as 12 AM.
  EXPECT_EQ(ToStringEasyLocal(At("2019-03-01 05:00:00")), "2019年03月01日 (Friday) AM 12時00分00秒 GMT-05:00");
  EXPECT_EQ(ToStringEasyJapan(At("2019-03-01 05:00:00")), "2019年03月01日 (Friday) PM 02時00分00秒 GMT 09:00:00");
}

TEST(TimeUtility, ComparesDates) {
  const Date late = At("2020-02-29 18:00:00", japan), january = At("2020-01-31 18:00:00", japan);
  EXPECT_TRUE(IsEndOfMonth(late));
  EXPECT_EQ(EndOfMonth(late), At("2020-02-29", japan));
  EXPECT_EQ(BeginOfMonth(late), At("2020-02-01", japan));
  // One month after 31 January, 18:00, is exactly `late`, so one second less fails on the next
  // line.
  EXPECT_TRUE(IsOrMoreBeforeMonths(late, january, 1));
  EXPECT_FALSE(IsOrMoreBeforeMonths({late.seconds - 1, japan}, january, 1));
  EXPECT_TRUE(IsOrMoreBeforeDay(late, january, 29));
  EXPECT_FALSE(IsOrMoreBeforeDay(late, january, 30));
  EXPECT_TRUE(IsOrMoreAfterDay(january, late, 29));
  EXPECT_FALSE(IsOrMoreAfterDay(january, late, 30));

  const Date utc = At("2020-01-31 18:00:00");  // nine hours later, though the clock shows the same
  const int errors = LoggedErrors();
  // `late` is 09:00 UTC, nine hours short of 29 full days after `utc`. The differing offsets also
  // log one error.
  EXPECT_FALSE(IsOrMoreBeforeDay(late, utc, 29));
  EXPECT_EQ(LoggedErrors(), errors + 1);
  // Both clocks show 18:00, so the local times are exactly 29 days apart, and nothing more is
  // logged.
  EXPECT_TRUE(IsOrMoreBeforeDayNowOffset(late, utc, 29));
  EXPECT_EQ(LoggedErrors(), errors + 1);
}
}  // namespace
}  // namespace HXBase::Utility::TimeUtility
