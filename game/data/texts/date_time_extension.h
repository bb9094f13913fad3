// Times of the game, and how much of one is left. What TimeUtility knows stands there.
#pragma once

#include <string>
#include <utility>

#include "game/framework/utility/time_utility.h"

namespace Live {
namespace DateTimeExtension {
using namespace HXBase::Utility::TimeUtility;

constexpr Date SetOffset(const Date& self, int offset) { return {self.seconds, offset}; }  // on another clock
constexpr bool IsTimeInRange(int64_t currentTime, int64_t startTime, int64_t endTime) {
  return startTime <= currentTime && currentTime < endTime;
}
// 0 is Sunday. Each as its own clock shows it.
inline bool IsDayOfWeek(const Date& self, int dayOfWeek) { return self.ToCalendar().weekday == dayOfWeek; }
inline bool EqualDayOfWeek(const Date& self, const Date& target) {
  return IsDayOfWeek(self, target.ToCalendar().weekday);
}
// Hours, minutes and seconds as {0}, {1} and {2}.
std::string SecondsToTimeFormat(int remainingSeconds, std::string_view timeFormat);
}  // namespace DateTimeExtension

namespace TimeExtensionEx {
enum class NormalizedTimeType { Day, Hour, Minute, Seconds, TimeOut };
// The largest unit of which there is a whole one, and how many; minutes below that.
std::pair<NormalizedTimeType, int> GetNormalizedRemainingTime(int64_t remainingSeconds);
// In the format of its unit, with the number as {0}.
std::string GetNormalizedRemainingTime(int64_t remainingSeconds, std::string_view dayFormat,
                                       std::string_view hourFormat, std::string_view minuteFormat,
                                       std::string_view timeOutFormat);
}  // namespace TimeExtensionEx
}  // namespace Live
