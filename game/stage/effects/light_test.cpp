/*
 * Checks how lamps light dancers and the floor, and which sun shines. Hang builds each lamp on a
 * stage of its own; the tests then change its cone, scale, color or flags and ask again, through
 * static functions or by reading pixels. Those functions are not told which stage to look at, so
 * each test destroys its objects before it ends.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "game/stage/effects/floor_lights.h"
#include "game/stage/effects/light_map_volume.h"
#include "game/stage/effects/sun_shaft_controller.h"
#include "testing/picture.h"

using namespace Live;

namespace {
// A lamp that hangs 6 m high and shines straight down.
Ref<LightMapVolume> Hang(float x) {
  const Ref<GameObject> object = GameObject::Make("Lamp", GameObject::Make("Stage"));
  object->SetPosition({x, 6, 0});
  // A quarter turn about x points the z axis of the lamp, along which its cone runs, at the floor.
  object->SetLocalAngles({90, 0, 0});
  const Ref<LightMapVolume> lamp = object->Add<LightMapVolume>();
  lamp->SetCone(15, 0.1f, 7);
  return lamp;
}

TEST(LightMapVolume, ADancerHasTheLightOfTheFirstLampThatReachesHer) {
  const Ref<LightMapVolume> left = Hang(-2), right = Hang(2), second = Hang(2);
  const auto lighting = [](float x) { return LightMapVolume::Lighting({x, 0.8f, 0}); };
  // At a height of 0.8 m she is 5.2 m below the lamps, where a cone has a radius of about 0.68 m:
  // 0.3 m aside is inside, 2 m is not.
  EXPECT_EQ(lighting(-2.3f), left);
  EXPECT_EQ(lighting(2.3f), right);
  EXPECT_FALSE(lighting(0));
  right->volumeAlpha = 0;
  EXPECT_EQ(lighting(2.3f), second) << "a lamp that is off lights nobody";
  second->dispFlag = LightMapVolume::Volume;
  EXPECT_FALSE(lighting(2.3f)) << "nor does one that only has a cone";
  second->dispFlag = LightMapVolume::FloorMap;
  EXPECT_EQ(lighting(2.3f), second);
  second->SetCone(15, 0.1f, 4);
  EXPECT_FALSE(lighting(2.3f)) << "its cone ends above her";
  // The 4 m of the cone become 8 m, more than the 5.2 m down to her.
  second->Object()->localScale = vec3(1, 1, 2);
  EXPECT_EQ(lighting(2.3f), second) << "and is longer now";
  second->Object()->SetActive(false);
  EXPECT_FALSE(lighting(2.3f));
  for (const auto& lamp : {left, right, second}) lamp->Object()->Parent()->DestroyNow();
  World::Step();
}

TEST(LightMapVolume, ALampWithoutAModelOfItsLightGetsACone) {
  const Ref<LightMapVolume> lamp = Hang(0);
  const Ref<MeshRenderer> cone = lamp->Object()->GetBelow<MeshRenderer>();
  ASSERT_TRUE(cone);
  const vec3 end = cone->mesh->positions.back();
  EXPECT_NEAR(end.z, 7, 0.001f);
  EXPECT_NEAR(glm::length(vec2(end)), 7 * std::tan(7.5f / 57.29578f), 0.001f);
  lamp->Object()->Parent()->DestroyNow();
  World::Step();
}

using FloorLightsTest = PictureTest;
TEST_F(FloorLightsTest, TheFloorShowsTheLightOfLampsWhereItFalls) {
  const Ref<Camera> camera = MakeCamera();
  camera->Object()->SetPosition({0, 5, 0});
  camera->Object()->SetLocalAngles({90, 0, 0});
  camera->halfHeight = 4;
  const Ref<MeshRenderer> floor = MakeSquare(kWhite, {0, 0, 0}, 6, "floor");
  floor->Object()->SetLocalAngles({90, 0, 0});
  for (const Id tint : {Id("_TintNear"), Id("_TintFar")}) materials[0]->Set(tint, vec4(0.1f));
  floor->Object()->Add<FloorLights>();
  const Ref<LightMapVolume> red = Hang(-1.5f), blue = Hang(1.5f);
  red->floorColor = {1, 0, 0, 1};
  blue->floorColor = {0, 0, 1, 1};
  // The quality outlasts the test, so it is put back at the end.
  const int usual = Quality();
  for (const int quality : {0, 1, 2, 3}) {
    SetQuality(quality);
    Draw();
    // There are 8 pixels to a metre and the middle is at 32, so 20 and 44 lie 1.5 m to either
    // side, below the lamps.
    const Rgba left = At(20, 32), middle = At(32, 32), right = At(44, 32);
    EXPECT_GT(left.r, middle.r + 100) << quality;
    EXPECT_EQ(left.b, middle.b) << quality;
    EXPECT_GT(right.b, middle.b + 100) << quality;
  }
  // Half a metre from the axis of the red lamp: inside the full spot of about 0.79 m, but outside
  // 0.3 of it, about 0.24 m.
  const Rgba wide = At(24, 32);
  red->circleRate = 0.3f;
  Draw();
  EXPECT_GT(wide.r, At(24, 32).r + 50) << "a narrow spot in a wide cone";
  red->floorColor.a = 0;
  blue->dispFlag = LightMapVolume::Volume;
  Draw();
  EXPECT_EQ(At(20, 32), At(32, 32)) << "the lamp is off";
  EXPECT_EQ(At(44, 32), At(32, 32)) << "the lamp only has a cone";
  SetQuality(usual);
  for (const auto& lamp : {red, blue}) lamp->Object()->Parent()->DestroyNow();
}

TEST(SunShaftController, OnlyOneThatIsOnAndHasAColorShines) {
  const Ref<GameObject> stage = GameObject::Make("Stage");
  const Ref<SunShaftController> first = GameObject::Make("SunShaft_0", stage)->Add<SunShaftController>();
  const Ref<SunShaftController> second = GameObject::Make("SunShaft_1", stage)->Add<SunShaftController>();
  EXPECT_EQ(SunShaftController::Shining(), first);
  first->color = kBlack;
  EXPECT_EQ(SunShaftController::Shining(), second);
  second->SetEnabled(false);
  EXPECT_FALSE(SunShaftController::Shining());
  stage->DestroyNow();
  World::Step();
}
}  // namespace
