#include "game/characters/physics/cloth_authoring.h"

#include <gtest/gtest.h>

#include <cmath>

#include <glm/geometric.hpp>

#include "engine/files.h"
#include "game/characters/physics/chain_bone_manager.h"
#include "testing/folder.h"
#include "testing/frames.h"

using namespace Live;

namespace {
TEST(ClothAuthoring, AClothBecomesASkirtThatSwings) {
  const Ref<GameObject> her = GameObject::Make("Her"), hips = GameObject::Make("Hips", her);
  const Ref<GameObject> leg = GameObject::Make("Left_Up_Leg", hips), knee = GameObject::Make("Left_Leg", leg);
  hips->localPosition.y = 0.9f;
  knee->localPosition.y = -0.4f;

  ClothMeshInformations cloth;
  for (int strand = 0; strand < 4; ++strand)
    for (int joint = 0; joint < 3; ++joint) {
      const float angle = 1.5708f * float(strand);
      const vec3 out(std::sin(angle), 0, std::cos(angle));
      const auto name = [=](int j) { return Format("Cloth_{0}_{1}", strand, j); };
      cloth.vertexInfomations_.push_back(
          {.boneName_ = name(joint),
           .parentBoneName_ = joint ? name(joint - 1) : "Hips",
           .position_ = out * (0.1f + 0.05f * float(joint)) - vec3(0, 0.1f * float(joint), 0),
           .originalLocalPosition_ = joint ? out * 0.05f - vec3(0, 0.1f, 0) : out * 0.1f,
           .legRocatorWorldPosition_ = {0, 0.6f, 0.2f},
           .legLocatorBoneName_ = joint == 2 ? Format("Locator_{0}", strand) : ""});
    }
  const ClothColliderParameter colliders{
      .sphereParameters_ = {{.boneName_ = "Hips", .radious_ = 0.05f}},
      .capsuleParameters_ = {{.boneName_ = "Left_Up_Leg", .radious_ = 0.07f, .height_ = 1}, {.boneName_ = "nobody"}}};
  ChainBoneParameters made, read;
  MakeChainBones(cloth, {.bendingStiffness_ = 0.1f, .damping_ = 0.2f}, colliders, *her, made);
  EXPECT_EQ(made.links->parameters_[1].leftName_, "Cloth_1_1");
  EXPECT_EQ(made.links->parameters_[1].rightName_, "Cloth_3_1");
  EXPECT_EQ(made.capsules->parameters_.size(), 2u);

  const TestFolder folder;
  ASSERT_TRUE(Save(made, {.part = "cos1"}, folder.path));
  const auto load = [&](std::string_view kind, auto& into) {
    return FromJson(Files::Read(folder.path + Format("cos1_{0}Parameter.json", kind)).value_or(""), into.emplace(),
                    "test");
  };
  ASSERT_TRUE(load("ChainBone", read.bones) && load("ChainLink", read.links) && load("Capsule", read.capsules));

  const Ref<ChainBoneManager> manager = her->Add<ChainBoneManager>();
  manager->roots.body = hips;
  manager->SetupBody(read);
  const Ref<GameObject> hem = hips->GetBelow("Cloth_1_2");
  ASSERT_TRUE(hem);
  EXPECT_LT(glm::distance(hips->GetBelow("Locator_1")->Position(), vec3(0, 0.6f, 0.2f)), 0.001f);
  const auto step = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      manager->isExecuteUpdate = true;
      World::Step();
    }
  };
  step(60);
  const vec3 rest = hips->PointToLocal(hem->Position());
  EXPECT_NEAR(rest.x, 0.2f, 0.02f);
  her->localPosition.x = 0.2f;
  step(1);
  EXPECT_LT(hips->PointToLocal(hem->Position()).x, rest.x - 0.02f) << "it follows late";
  her->DestroyNow();
}
}  // namespace
