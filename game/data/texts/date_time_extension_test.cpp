/*
 * Checks remaining times around the changes of unit, and comparisons of times at their edges.
 */
#include "game/data/texts/date_time_extension.h"

#include <gtest/gtest.h>

namespace Live {
namespace {
TEST(DateTimeExtension, TellsHowMuchTimeIsLeft) {
  using enum TimeExtensionEx::NormalizedTimeType;
  const struct {
    int seconds;
    TimeExtensionEx::NormalizedTimeType type;
    int value;
  } cases[] = {{0, TimeOut, 0}, {59, Minute, 0},    {3599, Minute, 59},
               {3600, Hour, 1}, {86'399, Hour, 23}, {86'400, Day, 1}};
  for (const auto& [seconds, type, value] : cases)
    EXPECT_EQ(TimeExtensionEx::GetNormalizedRemainingTime(seconds), std::pair(type, value)) << seconds;
  EXPECT_EQ(TimeExtensionEx::GetNormalizedRemainingTime(7200, "{0} d", "{0} h", "{0} m", "over"), "2 h");
  // 3725 is 3600 + 2 * 60 + 5.
  EXPECT_EQ(DateTimeExtension::SecondsToTimeFormat(3725, "{0:00}:{1:00}:{2:00}"), "01:02:05");
  EXPECT_EQ(DateTimeExtension::SecondsToTimeFormat(-10, "{0}{1}{2}"), "000");
}

TEST(DateTimeExtension, ComparesTimes) {
  EXPECT_TRUE(DateTimeExtension::IsTimeInRange(100, 100, 200));
  // The end no longer belongs to the range, but the start does.
  EXPECT_FALSE(DateTimeExtension::IsTimeInRange(200, 100, 200));
  const Date noon = DateTimeExtension::SetOffset({0}, 8 * 3600);
  EXPECT_EQ(noon.ToCalendar().hour, 8);
  // The Unix epoch, second 0, is midnight UTC on a Thursday, so with eight hours added it is still
  // day 4.
  EXPECT_TRUE(DateTimeExtension::IsDayOfWeek(noon, 4));
  // One second back from midnight is already Wednesday.
  EXPECT_FALSE(DateTimeExtension::EqualDayOfWeek(noon, DateTimeExtension::SetOffset({0}, -1)));
}
}  // namespace
}  // namespace Live
