#include "engine/cloth.h"

#include <gtest/gtest.h>

#include <cmath>

#include <glm/geometric.hpp>

using namespace engine;

namespace {
// A skirt of 16 strands on hips at a height of one metre, above a leg.
class ClothTest : public testing::Test {
 protected:
  static constexpr size_t kLength = 5;
  ClothTest() {
    hips->localPosition.y = 1;
    std::vector<vec3> points;
    for (int strand = 0; strand < 16; ++strand)
      for (size_t row = 0; row < kLength; ++row) {
        const float angle = -6.2832f * float(strand) / 16, width = 0.1f + 0.025f * float(row);
        points.emplace_back(std::sin(angle) * width, -0.05f * float(row), std::cos(angle) * width);
      }
    cloth.SetUp(points, kLength, true);
    cloth.settings.acceleration = {0, -3, 0};
    cloth.settings.bendingStiffness = 0.045f;
    Kick(0);
  }
  ~ClothTest() override { hips->DestroyNow(); }
  void Kick(float degrees) {
    const float angle = degrees * 3.14159f / 180;
    cloth.capsules = {
        {{0.05f, -0.1f, 0}, {0.05f, -0.1f - 0.4f * std::cos(angle), 0.4f * std::sin(angle)}, 0.08f, true}};
  }
  void Move(float seconds, int rate = 60) {
    for (int i = 0; i < int(std::round(seconds * float(rate))); ++i) cloth.Move(*hips, 1 / float(rate));
  }
  vec3 Hem(size_t strand) const { return cloth.Points()[strand * kLength + kLength - 1]; }

  Ref<GameObject> hips = GameObject::Make("Hips");
  Cloth cloth;
};

TEST_F(ClothTest, SwingsAlikeAtAnyFrameRateAndComesToRest) {
  Move(1);
  const vec3 rest = Hem(4);
  std::vector<float> swings;
  for (const int rate : {60, 30}) {
    hips->localPosition.x = 0;
    cloth.Settle();
    Move(0.1f, rate);
    float farthest = 0;
    for (int frame = 0; frame < 3 * rate; ++frame) {
      if (frame < rate / 5) hips->localPosition.x += 2.0f / float(rate);
      cloth.Move(*hips, 1 / float(rate));
      farthest = std::max(farthest, glm::distance(Hem(4), rest));
      for (size_t i = 0; i < cloth.Points().size(); ++i)
        if (i % kLength)
          EXPECT_NEAR(glm::distance(cloth.Points()[i], cloth.Points()[i - 1]), 0.0559f, 0.006f) << "it is no rubber";
    }
    EXPECT_LT(glm::distance(Hem(4), rest), 0.002f);
    swings.push_back(farthest);
  }
  EXPECT_GT(swings[0], 0.02f);
  EXPECT_NEAR(swings[0], swings[1], 0.1f * swings[0]);
}

TEST_F(ClothTest, NoLegComesThrough) {
  Move(0.5f);
  for (int frame = 0; frame < 120; ++frame) {
    Kick(frame < 60 ? std::min(95.0f, 16.0f * float(frame)) : std::max(0.0f, 95 - 16.0f * float(frame - 60)));
    cloth.Move(*hips, 1 / 60.0f);
    for (size_t i = 0; i < cloth.Points().size(); ++i) {
      const auto& [from, to, radius, isUnder] = cloth.capsules[0];
      const vec3 point = cloth.Points()[i], axis = to - from;
      const float share = Clamp01(glm::dot(point - from, axis) / glm::dot(axis, axis));
      if (i % kLength) EXPECT_GT(glm::distance(point, from + axis * share), radius) << frame << ", " << i;
    }
    if (frame == 50) EXPECT_GT(Hem(0).y, -0.1f) << "it lies on the thigh";
  }
  EXPECT_LT(Hem(0).y, -0.15f);
}

TEST_F(ClothTest, HangsStillAfterAJumpAndForgetsBrokenData) {
  Move(1);
  const vec3 rest = Hem(4);
  hips->localPosition = {3, 0, 9};
  hips->SetLocalAngles({0, 120, 0});
  Move(0.1f);
  EXPECT_LT(glm::distance(Hem(4), rest), 0.002f);
  for (const float broken : {NAN, INFINITY, 1e30f}) {
    hips->localPosition.x = broken;
    Move(0.1f);
    hips->localPosition.x = 0;
    Move(1);
    EXPECT_LT(glm::distance(Hem(4), rest), 0.002f) << broken;
  }
}
}  // namespace
