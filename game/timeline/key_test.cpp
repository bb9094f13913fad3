#include "game/timeline/key.h"

#include <gtest/gtest.h>

#include "engine/tween.h"
#include "game/timeline/path.h"

using namespace Pavorine;

namespace {
TEST(KeyEase, LeadsFromStartToEnd) {
  for (int code = 0; code <= int(KeyEase::InOutStrong); ++code) {
    PVKey key;
    key.amplitude = 1.7f;
    key.SetEaseType(KeyEase(code));
    EXPECT_NEAR(key.EaseAt(0, 1), 0, 2e-3f) << NameOf(KeyEase(code));
    EXPECT_NEAR(key.EaseAt(1, 1), 1, 2e-3f) << NameOf(KeyEase(code));
    if (NameOf(KeyEase(code)).starts_with("InOut")) EXPECT_NEAR(key.EaseAt(0.5f, 1), 0.5f, 2e-3f);
  }
}
TEST(KeyEase, HasTheSameFormsAsTweens) {
  const std::pair<KeyEase, Ease> pairs[] = {{KeyEase::OutSine, Ease::OutSine},
                                            {KeyEase::InOutExpo, Ease::InOutExpo},
                                            {KeyEase::InElastic, Ease::InElastic},
                                            {KeyEase::OutBounce, Ease::OutBounce},
                                            {KeyEase::OutStrong, Ease::OutQuint}};
  for (const auto& [ease, other] : pairs) {
    PVKey key;
    key.easeType = ease;
    EXPECT_NEAR(key.EaseAt(0.3f, 2), EaseAt(other, 0.3f), 1e-4f) << NameOf(ease);
  }
}
TEST(KeyEase, BackAndElasticGoBeyondByTheirAmplitude) {
  PVKey key;
  key.easeType = KeyEase::OutBack;
  const auto highest = [&] {
    float most = 0;
    for (int i = 0; i <= 100; ++i) most = std::max(most, key.EaseAt(float(i) / 100, 1));
    return most;
  };
  EXPECT_NEAR(highest(), 1, 1e-4f);
  key.amplitude = 1.70158f;
  EXPECT_NEAR(highest(), 1.1f, 2e-3f);
  key.easeType = KeyEase::OutElastic;
  key.amplitude = 0;
  const float small = highest();
  key.amplitude = 3;
  EXPECT_GT(highest(), small + 0.3f);
  EXPECT_GT(key.EaseAt(0.01f, 1), 0) << "it sets out towards its end";
  key.easeType = KeyEase::InOutElastic;
  EXPECT_GT(key.EaseAt(0.505f, 1), 0.5f);
}
TEST(KeyEase, FollowsItsOwnCurve) {
  PVKey key;
  key.SetEaseType(KeyEase::Custom);
  EXPECT_NEAR(key.EaseAt(0.25f, 1), 0.25f, 1e-5f);  // a line, until the author draws another
  key.customEase = {{0, 0, 0, 0}, {0.5f, 2, 0, 0}, {1, 1, 0, 0}};
  key.Prepare();
  EXPECT_FLOAT_EQ(key.EaseAt(0.5f, 1), 2);
}
TEST(KeyEase, OldKeysWithoutOneStandStill) {
  PVKey key;
  ASSERT_TRUE(FromJson(R"({"frame": 3, "easeType": -1})", key));
  key.Prepare();
  EXPECT_FALSE(key.CanTween());
  EXPECT_EQ(key.easeType, KeyEase::Linear);
}

TEST(Path, KeepsItsSpeedThroughUnequalPoints) {
  const vec3 points[] = {{0, 0, 0}, {1, 0, 0}, {10, 0, 0}};
  const PVPathPreview path(points, true);
  EXPECT_NEAR(path.GetPoint(0.5f).x, 1, 1e-4f);
  EXPECT_NEAR(path.GetConstPoint(0.5f).x, 5, 0.1f);
  EXPECT_EQ(path.GetConstPoint(0).x, 0);
  EXPECT_EQ(path.GetConstPoint(1).x, 10);
}
TEST(Path, KnowsTheLengthOfEachWay) {
  const vec3 points[] = {{0, 0, 0}, {3, 0, 0}, {3, 4, 0}};
  EXPECT_EQ(PVPathPreview(points, false).WaypointsLengths(4), (std::vector<float>{3, 4}));
}
TEST(Path, LinesHaveCorners) {
  const vec3 points[] = {{0, 0, 0}, {3, 0, 0}, {3, 4, 0}};
  const PVPathPreview path(points, false);
  EXPECT_FLOAT_EQ(path.PathLength(), 7);
  EXPECT_NEAR(path.GetConstPoint(0.5f).y, 0.5f, 1e-5f);
  EXPECT_NEAR(path.GetConstPoint(0.5f).x, 3, 1e-5f);
}
TEST(Path, StandsStillWhereAllPointsAreOne) {
  const vec3 points[] = {vec3(2), vec3(2), vec3(2)};
  EXPECT_EQ(PVPathPreview(points, true).GetConstPoint(0.4f), vec3(2));
  EXPECT_EQ(PVPathPreview({points, 1}, true).GetConstPoint(0.4f), vec3(2));
}
TEST(Path, PutsObjectsOnIt) {
  const vec3 line[] = {{0, 0, 0}, {1, 0, 0}}, ring[] = {{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 0, 0}};
  EXPECT_NEAR(PVUtil::PointOnPath(line, 0.25f).x, 0.25f, 1e-6f);
  EXPECT_EQ(PVUtil::PointOnPath(ring, 1), vec3(0));
  EXPECT_EQ(PVPathPreview(line, false).Velocity(0.5f), vec3(1, 0, 0));
  const Ref<GameObject> a = GameObject::Make("A"), b = GameObject::Make("B", a);
  a->localPosition = vec3(10, 0, 0);
  b->localPosition = vec3(2, 0, 0);
  PVUtil::PutOnPath(*b, line, 1);
  EXPECT_EQ(b->localPosition.x, -9);
  PVUtil::PutOnPath(*b, std::array{a, b}, 0, true, true);
  EXPECT_EQ(b->localPosition.x, 10);
  a->Destroy();
}
TEST(Path, TurnsOverTheShorterArc) {
  EXPECT_EQ(PVUtil::clerp(350, 10, 0.5f), 360);
  EXPECT_EQ(PVUtil::clerp(10, 350, 0.5f), 0);
  EXPECT_EQ(PVUtil::clerp(0, 90, 0.5f), 45);
  EXPECT_FLOAT_EQ(PVUtil::EaseInExpoReversed(0, 1, EaseAt(Ease::InExpo, 0.4f)), 0.4f);
}
}  // namespace
