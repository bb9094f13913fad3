#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/camera.h"
#include "engine/world.h"
#include "game/stage/effects/light_map_volume.h"
#include "game/stage/effects/sun_shaft_controller.h"

using namespace Live;

namespace {
// A lamp that hangs 6 m high and shines straight down.
Ref<LightMapVolume> Hang(float x) {
  const Ref<GameObject> object = GameObject::Make("Lamp", GameObject::Make("Stage"));
  object->SetPosition({x, 6, 0});
  object->SetLocalAngles({90, 0, 0});
  const Ref<LightMapVolume> lamp = object->Add<LightMapVolume>();
  lamp->SetCone(15, 0.1f, 7);
  return lamp;
}

TEST(LightMapVolume, ADancerHasTheLightOfTheFirstLampThatReachesHer) {
  const Ref<LightMapVolume> left = Hang(-2), right = Hang(2), second = Hang(2);
  const auto lighting = [](float x) { return LightMapVolume::Lighting({x, 0.8f, 0}); };
  EXPECT_EQ(lighting(-2.3f), left);
  EXPECT_EQ(lighting(2.3f), right);
  EXPECT_FALSE(lighting(0));
  right->volumeAlpha = 0;
  EXPECT_EQ(lighting(2.3f), second) << "a lamp that is off lights nobody";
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

TEST(LightMapVolume, ItsSpotEndsWithTheFloor) {
  FloorMark::SetFloor({{-4, 5}, {0, 5}, {3, 2}});
  const int usual = Quality();
  SetQuality(2);
  const Ref<LightMapVolume> lamp = Hang(0);
  const auto spot = [&](const vec3& place) {
    lamp->Object()->SetPosition(place);
    World::Step();
    return lamp->Object()->Parent()->GetBelow<FloorMark>();
  };
  const auto isCut = [&](const vec3& place) { return spot(place)->OwnMaterial().GetVector("_Floor").y > 0; };
  EXPECT_FALSE(isCut({0, 6, 0}));
  EXPECT_TRUE(isCut({4.7f, 6, -2}));
  EXPECT_TRUE(isCut({2.7f, 6, 2}));
  EXPECT_FALSE(spot({7, 6, 0})->isVisible);
  SetQuality(1);
  EXPECT_FALSE(spot({0, 6, 0})->isVisible) << "lamps are too costly";
  SetQuality(usual);
  FloorMark::SetFloor({});
  lamp->Object()->Parent()->DestroyNow();
  World::Step();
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
