#include "game/stage/render/render_camera_reflection.h"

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

  camera->Object()->SetLocalAngles({-80, 0, 0});
  World::Step();
  EXPECT_FALSE(mirror->IsEnabled()) << "nobody looks at the floor";
  EXPECT_TRUE(RenderCameraReflection::Flag()) << "it still needs no shadows";
  object->DestroyNow();
}
}  // namespace
