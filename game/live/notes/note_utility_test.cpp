#include "game/live/notes/note_utility.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

using namespace Live;
using namespace Live::InGame::NoteUtility;

namespace {
TEST(NoteUtility, KnowsWhereLinesPass) {
  const vec2 left(0, 0), right(10, 0);
  EXPECT_EQ(GetNearLinePosition({4, 7}, left, right), vec2(4, 0));
  EXPECT_EQ(GetNearLinePosition({40, 7}, left, right), right);
  EXPECT_TRUE(IsIntersectLineCircle(left, right, {13, 4}, 5));
  EXPECT_FALSE(IsIntersectLineCircle(left, right, {13, 4}, 4.9f));
  EXPECT_FALSE(IsIntersectLineCircle(left, left, left, 5)) << "a point is no line";
  EXPECT_TRUE(IsLineIntersect(left, right, {5, -1}, {5, 1}));
  EXPECT_FALSE(IsLineIntersect(left, right, {5, 0}, {5, 1})) << "they only touch";
  EXPECT_FALSE(IsLineIntersect(left, right, {5, 1}, {5, 2}));
}

TEST(NoteUtility, MakesColorsOfTheirHues) {
  const struct {
    float h, s, v;
    Color rgb;
  } cases[] = {{0, 1, 1, {1, 0, 0, 1}},
               {1 / 6.0f, 1, 1, {1, 1, 0, 1}},
               {0.5f, 0.5f, 0.8f, {0.4f, 0.8f, 0.8f, 1}},
               {0.75f, 1, 1, {0.5f, 0, 1, 1}},
               {0.3f, 0, 0.6f, {0.6f, 0.6f, 0.6f, 1}}};
  for (const auto& [h, s, v, rgb] : cases) EXPECT_LT(glm::distance(GetRGBFromHSV(h, s, v), rgb), 1e-5f) << h;
}
}  // namespace
