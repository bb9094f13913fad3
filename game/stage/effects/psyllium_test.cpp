/*
 * Checks where the people of an area stand, without random offsets, and how movements are read,
 * repeated and combined. The JSON has flaws on purpose: a name that comes twice, keys out of order
 * and an unknown axis.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/world.h"
#include "game/stage/effects/psyllium_controller.h"

using namespace Live;

namespace {
TEST(PsylliumArea, RowsAreInTheMiddleOfTheArea) {
  const struct {
    float size, span;
    size_t count;
    // With 4 m and a span of 1 m there are 5 rows of 5; a span wider than the area leaves one
    // person in the middle. The last two spans are refused.
    float first;
  } cases[] = {{4, 1, 25, -2}, {3.5f, 1, 16, -1.5f}, {2, 5, 1, 0}, {2, 0, 0, 0}, {2, 1e-5f, 0, 0}};
  const Ref<GameObject> square = GameObject::Make("Square");
  for (const auto& [size, span, count, first] : cases) {
    square->localScale = {size, 1, size};
    const auto points = PsylliumArea{.widthSpan = span, .depthSpan = span}.GetAreaPoints(*square, nullptr);
    ASSERT_EQ(points.size(), count) << size << " " << span;
    if (count) EXPECT_LT(glm::distance(points.front(), vec3(first, 0, first)), 0.001f) << size << " " << span;
  }
  square->DestroyNow();
}

TEST(PsylliumAnimation, MovementsRepeatAndBadOnesDoNoHarm) {
  const PsylliumAnimation all(R"({"datas": [
    {"name": "Swing", "rotationKind": 3, "rotationCurve": [[0, -30], [1, 30], [0.5, 90], [2, -30]]},
    {"name": "Swing", "rotationKind": 1},
    {"name": "Jump", "moveKind0": 2, "moveCurve0": [[0, 0], [1, 0.5], [2, 0]], "moveKind1": 2, "moveCurve1": [[0, 1]]},
    {"name": "Still", "rotationKind": 3, "rotationCurve": [[1, 10], [1, 20]], "moveKind0": 9}]})");
  EXPECT_EQ(all.Find(""), 0);
  EXPECT_EQ(all.Find("Jump"), 1) << "a second movement of one name is left out";
  EXPECT_EQ(all.Find("Nobody"), -1);
  for (const double time : {0.25, 1.0, 1.7}) {
    const vec3 up = all.At(0, time).up;
    for (const double later : {-4.0, 2.0, 600.0})
      EXPECT_LT(glm::distance(all.At(0, time + later).up, up), 0.001f) << time << " " << later;
  }
  // The key at 0.5 goes back in time and is dropped, so the stick leans 30 degrees here, and
  // sin(30 degrees) = 0.5.
  EXPECT_NEAR(std::abs(all.At(0, 1).up.x), 0.5f, 0.001f);
  EXPECT_NEAR(all.At(1, 1).move.y, 1.5f, 0.001f) << "both curves of one axis add up";
  // Of two keys at one time the first stays, and a single key holds its 10 degrees forever.
  EXPECT_NEAR(std::abs(all.At(2, 7).up.x), std::sin(10 / 57.29578f), 0.001f);
}
}  // namespace
