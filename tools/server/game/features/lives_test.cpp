#include "tools/server/game/features/lives.h"

#include <gtest/gtest.h>

#include "tools/server/game/records.h"

namespace server {
namespace {
// This is how servers have stored it since the first one.
TEST(RunningLives, AreStillReadAfterTheServerIsReplaced) {
  RunningLive live;
  ReadCell(R"({"Performance":5000.5,"ComboBonus":0.25,"ScoreUp":0.5,"KeepsCombo":3})",
           *engine::TableOf<RunningLive>().Find("Power"), &live);
  EXPECT_EQ(live.Power.Performance, 5000.5f);
  EXPECT_EQ(live.Power.ComboBonus, 0.25f);
  EXPECT_EQ(live.Power.ScoreUp, 0.5f);
  EXPECT_EQ(live.Power.KeepsCombo, 3);
}
}  // namespace
}  // namespace server
