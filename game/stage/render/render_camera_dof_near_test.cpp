/*
 * Draws at quality 3 into two targets of different height and checks that the near picture has
 * half their size both times.
 */
#include "game/stage/render/render_camera_dof_near.h"

#include "engine/value.h"
#include "testing/picture.h"

using namespace Live;

namespace {
TEST_F(PictureTest, WhoIsOutOfFocusKeepsHerShapeWhenOnlyTheHeightChanges) {
  const int usual = Quality();
  SetQuality(3);
  const Ref<Camera> camera = MakeCamera();
  const Ref<GameObject> object = GameObject::Make("Near");
  object->Add<Camera>();
  const auto near = object->Add<RenderCameraDofNear>();
  SetMember(*near, "seenFrom", camera);
  near->hips = {GameObject::Make("Hips")};
  // The width stays 64, so a check of the width alone would keep the old height of 32 instead of
  // 24.
  for (const int height : {64, 48}) {
    const Own<Texture> picture = Texture::Target(64, height, Pixels::Rgba8, 16);
    camera->target = picture;
    Draw();
    ASSERT_TRUE(near->Picture());
    EXPECT_EQ(near->Picture()->Width(), 32);
    EXPECT_EQ(near->Picture()->Height(), height / 2);
  }
  SetQuality(usual);
}
}  // namespace
