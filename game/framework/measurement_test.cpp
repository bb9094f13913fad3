/*
 * Checks lap times, totals and clearing by comparing measured values with each other, since real
 * time cannot be foretold.
 */
#include "game/framework/measurement.h"

#include <gtest/gtest.h>

namespace VX {
TEST(Measurement, CountsLaps) {
  Measurement::EndMeasure("never started");
  EXPECT_EQ(Measurement::GetTotalTimeCount("never started"), 0);

  Measurement::StartMeasure("laps");
  Measurement::EndMeasure("laps");
  const float first = Measurement::GetLapTime("laps");
  Measurement::EndMeasure("laps");  // from the same start
  const float second = Measurement::GetLapTime("laps");
  EXPECT_GE(second, first);
  // Lap 1 is the second of the two; lap 2 is past the end and gives 0.
  EXPECT_EQ(Measurement::GetLapTime("laps", 1), second);
  EXPECT_EQ(Measurement::GetLapTime("laps", 2), 0);
  EXPECT_EQ(Measurement::GetTotalTimeCount("laps"), 2);
  EXPECT_FLOAT_EQ(Measurement::GetTotalTime("laps"), first + second);

  Measurement::ClearTotalTime("laps");
  EXPECT_EQ(Measurement::GetTotalTime("laps"), 0);
  // Clearing leaves the last lap alone.
  EXPECT_EQ(Measurement::GetLapTime("laps"), second);
}
}  // namespace VX
