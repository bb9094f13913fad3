// Dates and remaining times as the game shows them. TimeUtility has the general functions.
#pragma once

#include <string>
#include <utility>

#include "game/framework/utility/time_utility.h"

namespace Live {
namespace DateTimeExtension {
using namespace HXBase::Utility::TimeUtility;

constexpr Date SetOffset(const Date& self, int offset) { return {self.seconds, offset}; }  // in another time zone
constexpr bool IsTimeInRange(int64_t currentTime, int64_t startTime, int64_t endTime) {
  return startTime <= currentTime && currentTime < endTime;
}
// 0 is Sunday. Each date is read in its own time zone.
inline bool IsDayOfWeek(const Date& self, int dayOfWeek) { return self.ToCalendar().weekday == dayOfWeek; }
inline bool EqualDayOfWeek(const Date& self, const Date& target) {
  return IsDayOfWeek(self, target.ToCalendar().weekday);
}
// Hours, minutes and seconds as {0}, {1} and {2}.
std::string SecondsToTimeFormat(int remainingSeconds, std::string_view timeFormat);
}  // namespace DateTimeExtension

namespace TimeExtensionEx {
enum class NormalizedTimeType { Day, Hour, Minute, Seconds, TimeOut };
// The remaining time in its largest full unit, at least in minutes.
std::pair<NormalizedTimeType, int> GetNormalizedRemainingTime(int64_t remainingSeconds);
// The same as a text, in the format of the unit; {0} is the number.
std::string GetNormalizedRemainingTime(int64_t remainingSeconds, std::string_view dayFormat,
                                       std::string_view hourFormat, std::string_view minuteFormat,
                                       std::string_view timeOutFormat);
}  // namespace TimeExtensionEx
}  // namespace Live
