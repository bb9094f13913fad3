#include "game/stage/render/render_camera_reflection.h"

#include <glm/gtc/quaternion.hpp>

#include "engine/value.h"
#include "testing/picture.h"

using namespace Live;

namespace {
TEST_F(PictureTest, AFloorMirrorsOnlyWhatItCanShow) {
  const Ref<Camera> camera = MakeCamera();
  camera->halfHeight = 0;
  camera->fieldOfView = 90;
  camera->Object()->localPosition = {0, 2, -5};
  const Ref<GameObject> object = GameObject::Make("Mirror");
  const Ref<Camera> mirror = object->Add<Camera>();
  SetMember(*object->Add<RenderCameraReflection>(), "seenFrom", camera);
  RenderCameraReflection::SetPlane({0, 1, 0}, vec3(0), {vec3(0), {4, 0, 4}});
  RenderCameraReflection::SetFlag(true);
  World::Step();
  ASSERT_TRUE(mirror->IsEnabled());
  mirror->Culling(*mirror);
  const auto isDrawn = [&](const vec3& place) { return mirror->Sees({place, vec3(0.5f)}); };
  EXPECT_TRUE(isDrawn({0, 0.5f, 1}));
  EXPECT_FALSE(isDrawn({0, 4, 1})) << "its reflection would lie in front of the floor";
  EXPECT_FALSE(isDrawn({5, 0.5f, 1})) << "and this one beside it";

  // The rig of the stage's camera is scaled, for its depth is the angle of the lens.
  const Ref<GameObject> rig = GameObject::Make("Rig");
  camera->Object()->SetParent(rig, Keep::Local);
  camera->Object()->SetLocalAngles({20, 30, 0});
  World::Step();
  const quat usual = object->Rotation();
  rig->localScale.z = 5;
  World::Step();
  EXPECT_GT(std::abs(glm::dot(object->Rotation(), usual)), 0.9999f);
  rig->localScale.z = 1;

  camera->Object()->SetLocalAngles({-80, 0, 0});
  World::Step();
  EXPECT_FALSE(mirror->IsEnabled()) << "nobody looks at the floor";
  EXPECT_TRUE(RenderCameraReflection::Flag()) << "it still needs no shadows";
  object->DestroyNow();
}
}  // namespace
