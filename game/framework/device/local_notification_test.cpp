#include "game/framework/device/local_notification.h"

#include <gtest/gtest.h>

#include <ctime>

#include "testing/folder.h"

namespace VX::VXLocalNotification {
namespace {
TEST(LocalNotification, IsThereUntilItsTimeOrItsEnd) {
  const TestFolder folder;
  const Date soon{std::time(nullptr) + 1000, 9 * 3600};
  SetSchedule(1, "スタミナ", "full", soon, "drawable/icon");
  SetSchedule(2, "event", "over", {soon.seconds - 2000}, "drawable/icon");
  SetSchedule(3, "event", "begins", soon, "drawable/icon");
  EXPECT_EQ(GetSchedule().size(), 2u);
  const auto stamina = GetSchedule(1);
  ASSERT_TRUE(stamina);
  EXPECT_TRUE(stamina->id == 1 && stamina->title == "スタミナ" && stamina->body == "full" && stamina->time == soon);
  CancelSchedule(1);
  EXPECT_FALSE(GetSchedule(1));
  EXPECT_TRUE(GetSchedule(3));
  CancelSchedule();
  EXPECT_TRUE(GetSchedule().empty());
}
}  // namespace
}  // namespace VX::VXLocalNotification
