#include <gtest/gtest.h>

#include "engine/world.h"
#include "game/stage/effects/laser_controller.h"

using namespace Live;

namespace {
TEST(LaserController, EachBeamHasABoneAndASheetToTheNextOne) {
  const struct {
    int beams;
    bool beamOnly;
    size_t corners, parts;
  } cases[] = {{1, false, 16, 1}, {3, false, 48 + 85, 2}, {4, true, 64, 1}};
  for (const auto& [beams, beamOnly, corners, parts] : cases) {
    const Ref<GameObject> fixture = GameObject::Make("Fixture");
    fixture->SetActive(false);
    const Ref<GameObject> own = GameObject::Make("LaserBone_0", fixture);
    const Ref<LaserController> laser = fixture->Add<LaserController>();
    laser->beamNumber = beams;
    laser->beamOnly = beamOnly;
    fixture->SetActive(true);
    EXPECT_EQ(laser->mesh->positions.size(), corners);
    EXPECT_EQ(laser->mesh->triangles.size(), parts);
    EXPECT_EQ(laser->materials.size(), parts);
    EXPECT_EQ(laser->bones.size(), size_t(beams));
    EXPECT_EQ(laser->bones[0], own);
    fixture->DestroyNow();
  }
  World::Step();
}

TEST(LaserController, AFixtureWithoutBeamsRemovesItself) {
  const Ref<GameObject> fixture = GameObject::Make("Fixture");
  fixture->SetActive(false);
  const Ref<LaserController> laser = fixture->Add<LaserController>();
  laser->beamNumber = 0;
  fixture->SetActive(true);
  EXPECT_FALSE(laser);
  fixture->DestroyNow();
  World::Step();
}
}  // namespace
