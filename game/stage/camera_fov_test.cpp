#include "game/stage/camera_fov.h"

#include <cmath>

#include <gtest/gtest.h>

using namespace Live::CameraFov;

TEST(CameraFov, ShowsTheSameFromLeftToRightOnEveryScreen) {
  EXPECT_NEAR(FitToScreen(30, {1280, 720}), 30, 0.01f);
  EXPECT_NEAR(FitToScreen(30, {1280, 591}), 24.81f, 0.01f);
  EXPECT_NEAR(FitToScreen(30, {1280, 960}), 39.3f, 0.05f);
}

TEST(CameraFov, WidensForHeadsThatWouldBeCutOff) {
  const vec3 inside(0, 0.2f, -4), above(1, 1.2f, -4), behind(0, 3, 1);
  EXPECT_FLOAT_EQ(FitHeads(30, std::vector{inside, behind}), 30);
  const float widened = FitHeads(30, std::vector{inside, above});
  const float upperEdge = 4 * std::tan(widened / 2 * 3.14159265f / 180);
  EXPECT_GT(upperEdge, 1.2f + kHeadRadius);
  EXPECT_LT(upperEdge, 1.2f + 1.2f * kHeadRadius) << "no wider than needed";
}
