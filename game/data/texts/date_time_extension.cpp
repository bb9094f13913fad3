/*
 * Splits seconds into units by whole division, so parts of a unit are dropped, and puts the
 * numbers into the caller's formats.
 */
#include "game/data/texts/date_time_extension.h"

#include <algorithm>

#include "engine/format.h"

namespace Live {
using namespace DateTimeExtension;
using engine::Format;

std::string DateTimeExtension::SecondsToTimeFormat(int remainingSeconds, std::string_view timeFormat) {
  // A time that has run out shows as zeros instead of negative parts.
  const int seconds = std::max(remainingSeconds, 0);
  // Hours don't wrap at 24: 90000 seconds give 25, 0 and 0.
  return Format(timeFormat, seconds / Hour, seconds / Minute % 60, seconds % 60);
}

std::pair<TimeExtensionEx::NormalizedTimeType, int> TimeExtensionEx::GetNormalizedRemainingTime(
    int64_t remainingSeconds) {
  // This comes first, so that TimeOut means that nothing is left, while 1 to 59 seconds still give
  // Minute with 0.
  if (remainingSeconds <= 0) return {NormalizedTimeType::TimeOut, 0};
  if (remainingSeconds >= Day) return {NormalizedTimeType::Day, int(remainingSeconds / Day)};
  if (remainingSeconds >= Hour) return {NormalizedTimeType::Hour, int(remainingSeconds / Hour)};
  return {NormalizedTimeType::Minute, int(remainingSeconds / Minute)};
}
std::string TimeExtensionEx::GetNormalizedRemainingTime(int64_t remainingSeconds, std::string_view dayFormat,
                                                        std::string_view hourFormat, std::string_view minuteFormat,
                                                        std::string_view timeOutFormat) {
  const auto [type, value] = GetNormalizedRemainingTime(remainingSeconds);
  switch (type) {
    case NormalizedTimeType::Day: return Format(dayFormat, value);
    case NormalizedTimeType::Hour: return Format(hourFormat, value);
    case NormalizedTimeType::Minute: return Format(minuteFormat, value);
    // TimeOut comes here, with 0 as {0}.
    default: return Format(timeOutFormat, value);
  }
}
}  // namespace Live
