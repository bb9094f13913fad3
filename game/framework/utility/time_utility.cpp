/*
 * Converts between seconds, dates and texts, and compares dates. A Date is a moment plus an offset
 * in seconds, so a new offset keeps the moment but can change the calendar day. Day changes are
 * judged by Japanese time, while ToDateTime brings in the device's time zone for the local texts.
 * The plain comparisons log differing offsets and still compare moments; the NowOffset ones first
 * rewrite both dates as local times with offset 0.
 */
#include "game/framework/utility/time_utility.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>

#include "engine/log.h"
#include "game/framework/utility/string_utility.h"

namespace HXBase::Utility::TimeUtility {
// std::time returns -1 on failure, which becomes 0 here.
int64_t GetUnixTime() { return std::max<int64_t>(std::time(nullptr), 0); }
Date ToDateTime(const Date& self) {
  const time_t time = self.seconds;
  tm local = {};
  localtime_r(&time, &local);
  // The offset is the one in force at that moment, so summer time counts for dates that fall into
  // it.
  return {self.seconds, int(local.tm_gmtoff)};
}

int GetElapsedTimeToDay(int64_t seconds) { return int(std::max<int64_t>(seconds, 0) / Day); }
int GetElapsedTimeToHour(int64_t seconds) { return int(std::max<int64_t>(seconds, 0) / Hour); }
int GetElapsedTimeToMinute(int64_t seconds) { return int(std::max<int64_t>(seconds, 0) / Minute); }
bool IsChangeDate(int64_t pastDate, int64_t nowDate, int offsetSecond) {
  // Lowering the offset delays midnight: with 5 hours the dates are read at +4 hours, where the
  // day begins at 05:00 Japanese time.
  return pastDate >= 1 && !EqualYMD({pastDate, japan - offsetSecond}, {nowDate, japan - offsetSecond});
}

static Date Parse(std::string_view time, int offset) {
  const std::optional<Date> date = Date::Parse(StringUtility::Trim(time), offset);
  // Fail must not return, because the next line reads the date.
  if (!date) Fail("\"" + std::string(time) + "\" is no date");
  return *date;
}
Date GetStringToDateTime(std::string_view time, std::string_view type) {
  if (StringUtility::IsNullOrWhiteSpace(time)) return type == "close" ? EndTime : EpochTime;
  return Parse(time, 0);
}
Date GetStringToDateTimeHeader(std::string_view time) { return Parse(time, 0); }
Date GetDateTimeToMasterData(std::string_view time, std::string_view type) {
  const bool isEnd = type == "end_date" || type == "end_time";
  // Unlike Parse, this turns an unreadable text into the default for its column, so one bad entry
  // doesn't stop the loading.
  return Date::Parse(StringUtility::Trim(time), 0).value_or(isEnd ? EndTime : EpochTime);
}
std::string GetStringToISO8601(std::string_view time) {
  const Date now = ToDateTime({GetUnixTime()});
  // A text without an offset of its own is read with the device's current one.
  std::string text = Format("{0:yyyy-MM-ddTHH:mm:sszzz}", time.empty() ? now : Parse(time, now.offset));
  // The offset is written last, as "+09:00", so the last colon is the one in it, and "+0900"
  // remains.
  return text.erase(text.rfind(':'), 1);
}

std::string GetDateTime(int64_t time, std::string_view format) {
  std::string text;
  FormatArg(GetUnixTimeToDateTime(time)).AppendTo(text, format);
  return text;
}
std::string ToStringEasy(const Date& self) {
  // The sign is written separately, so the parts are taken from the absolute value: -19800 gives
  // 5, 30 and 0, written as "-05:30:00".
  const int offset = std::abs(self.offset);
  return Format("{0:yyyy年MM月dd日 (dddd) tt hh時mm分ss秒 \"GMT\"} {1}{2:00}:{3:00}:{4:00}", self,
                self.offset < 0 ? "-" : "", offset / Hour, offset / Minute % 60, offset % 60);
}
std::string ToStringEasyLocal(const Date& self) {
  return Format("{0:yyyy年MM月dd日 (dddd) tt hh時mm分ss秒 \"GMT\"zzz}", ToDateTime(self));
}
std::string ToStringEasyJapan(const Date& self) { return ToStringEasy({self.seconds, japan}); }

bool EqualYMD(const Date& self, const Date& target) {
  return EqualYM(self, target) && self.ToCalendar().day == target.ToCalendar().day;
}
bool EqualYM(const Date& self, const Date& target) {
  return EqualY(self, target) && self.ToCalendar().month == target.ToCalendar().month;
}
bool EqualY(const Date& self, const Date& target) { return self.ToCalendar().year == target.ToCalendar().year; }
Date BeginOfMonth(const Date& self) { return self.Midnight().PlusDays(1 - self.ToCalendar().day); }
// Going to the first of the next month and back one day avoids month lengths: 2020-02-01, then
// 03-01, then 02-29.
Date EndOfMonth(const Date& self) { return BeginOfMonth(self).PlusMonths(1).PlusDays(-1); }

bool CompareValid(const Date& self, const Date& target) {
  // The callers below ignore the result, so a mismatch is reported but doesn't change their
  // answer.
  return Assert(self.offset == target.offset, "Offset is different! not supported!!");
}
bool IsOrMoreBeforeDay(const Date& self, const Date& target, int day) {
  CompareValid(self, target);
  // Exactly `day` days apart counts as enough.
  return target.PlusDays(day) <= self;
}
bool IsOrMoreAfterDay(const Date& self, const Date& target, int day) {
  CompareValid(self, target);
  return target.PlusDays(-day) >= self;
}
bool IsOrMoreBeforeMonths(const Date& self, const Date& target, int months) {
  CompareValid(self, target);
  // Counts calendar months, not a fixed number of days: 31 January 2020 plus one month is 29
  // February at the same time of day.
  return target.PlusMonths(months) <= self;
}
bool IsOrMoreAfterMonths(const Date& self, const Date& target, int months) {
  CompareValid(self, target);
  return target.PlusMonths(-months) >= self;
}
bool IsOrMoreBeforeDayNowOffset(const Date& self, const Date& target, int day) {
  return IsOrMoreBeforeDay(CreateNoOffsetTime(self), CreateNoOffsetTime(target), day);
}
bool IsOrMoreAfterDayNowOffset(const Date& self, const Date& target, int day) {
  return IsOrMoreAfterDay(CreateNoOffsetTime(self), CreateNoOffsetTime(target), day);
}
bool IsOrMoreBeforeMonthsNowOffset(const Date& self, const Date& target, int months) {
  return IsOrMoreBeforeMonths(CreateNoOffsetTime(self), CreateNoOffsetTime(target), months);
}
bool IsOrMoreAfterMonthsNowOffset(const Date& self, const Date& target, int months) {
  return IsOrMoreAfterMonths(CreateNoOffsetTime(self), CreateNoOffsetTime(target), months);
}
}  // namespace HXBase::Utility::TimeUtility
