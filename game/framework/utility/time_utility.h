// Times in seconds since 1970, and dates, with the time zone of the game. engine/date.h has the general functions.
// Rules of the game use the server's time, because the player can change the clock of the device.
#pragma once

#include <string>

#include "engine/date.h"
#include "game/framework/words.h"

namespace HXBase::Utility::TimeUtility {
inline constexpr int Minute = 60, Hour = 3600, Day = 86400, Week = 604800, MinuteToSecond = 60;
inline constexpr int japan = 9 * Hour;                      // seconds east of Greenwich, in summer too
inline constexpr Date EpochTime{}, EndTime{2'147'472'000};  // 2038-01-19, which stands for "never ends"

int64_t GetUnixTime();  // the clock of the device
inline int64_t GetSinceEpochTime() { return GetUnixTime(); }
inline int64_t GetUnixTime(const Date& self) { return self.seconds; }
inline int64_t GetDateTimeToUnixTime(const Date& time) { return time.seconds; }
// The same moment in another time zone.
inline Date GetUnixTimeToDateTime(int64_t time) { return {time, japan}; }                      // of Japan
inline Date SetUnixTime(const Date& self, int64_t utcTime) { return {utcTime, self.offset}; }  // of `self`
Date ToDateTime(const Date& self);                                                             // of the device
inline Date ToDateTimeOffset(const Date& self) { return {self.seconds, 0}; }                   // of Greenwich

// Full days, hours and minutes; 0 for negative times.
int GetElapsedTimeToDay(int64_t seconds);
int GetElapsedTimeToHour(int64_t seconds);
int GetElapsedTimeToMinute(int64_t seconds);
// Whether a new day has begun between the two times. Days begin `offsetSecond` seconds after midnight in Japan. Always
// false without a past date.
bool IsChangeDate(int64_t pastDate, int64_t nowDate, int offsetSecond);

// Texts without an offset are in UTC. An empty text is 1970, or EndTime for a closing date. An invalid text throws,
// except in the master data, where it counts as empty.
Date GetStringToDateTime(std::string_view time, std::string_view type);
Date GetStringToDateTimeHeader(std::string_view time);
Date GetDateTimeToMasterData(std::string_view time, std::string_view type);
std::string GetStringToISO8601(std::string_view time);  // in the device's time zone; an empty text is the current time

std::string GetDateTime(int64_t time, std::string_view format);  // in Japan, as in "yyyy/MM/dd HH:mm"
std::string ToStringEasy(const Date& self);
std::string ToStringEasyLocal(const Date& self);
std::string ToStringEasyJapan(const Date& self);

// Each date is read in its own time zone.
bool EqualYMD(const Date& self, const Date& target);
bool EqualYM(const Date& self, const Date& target);
bool EqualY(const Date& self, const Date& target);
Date BeginOfMonth(const Date& self);
Date EndOfMonth(const Date& self);  // its last day, at midnight
inline bool IsBeginOfMonth(const Date& self) { return EqualYMD(self, BeginOfMonth(self)); }
inline bool IsEndOfMonth(const Date& self) { return EqualYMD(self, EndOfMonth(self)); }
inline Date TruncationTime(const Date& self) { return self.Midnight(); }
// The local date and time as if it were UTC.
inline Date CreateNoOffsetTime(const Date& target) { return {target.seconds + target.offset, 0}; }

bool CompareValid(const Date& self, const Date& target);  // false, with a log line, for different time zones
// Whether the target is at least so many days or months earlier, or later. Different time zones are logged.
bool IsOrMoreBeforeDay(const Date& self, const Date& target, int day);
bool IsOrMoreAfterDay(const Date& self, const Date& target, int day);
bool IsOrMoreBeforeMonths(const Date& self, const Date& target, int months);
bool IsOrMoreAfterMonths(const Date& self, const Date& target, int months);
// The same comparison of the local dates and times.
bool IsOrMoreBeforeDayNowOffset(const Date& self, const Date& target, int day);
bool IsOrMoreAfterDayNowOffset(const Date& self, const Date& target, int day);
bool IsOrMoreBeforeMonthsNowOffset(const Date& self, const Date& target, int months);
bool IsOrMoreAfterMonthsNowOffset(const Date& self, const Date& target, int months);
}  // namespace HXBase::Utility::TimeUtility
