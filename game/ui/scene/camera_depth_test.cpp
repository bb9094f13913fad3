#include "game/ui/scene/camera_depth.h"

#include <gtest/gtest.h>

#include "engine/camera.h"

using namespace VX;

TEST(CameraDepthTest, LayersGiveDepthAndClearing) {
  const struct {
    CameraDepth layer;
    int minor;
    float depth;
    Camera::Clear clear;
  } cases[] = {{CameraDepth::UIPopup, 5, 70.05f, Camera::Nothing},
               {CameraDepth::UIDefault, -10, 59.9f, Camera::Depth},
               {CameraDepth(7), 1, 0.01f, Camera::Depth}};
  const Ref<GameObject> object = GameObject::Make("Camera");
  const Ref<Camera> camera = object->Add<Camera>();
  const Ref<CameraDepthControl> control = object->Add<CameraDepthControl>();
  EXPECT_EQ(camera->depth, 60);
  for (const auto& c : cases) {
    camera->clear = Camera::Nothing;
    control->cameraDepth = c.layer;
    control->minorDepth = c.minor;
    control->Initialize();
    EXPECT_FLOAT_EQ(camera->depth, c.depth);
    EXPECT_EQ(camera->clear, c.clear);
  }
  object->DestroyNow();
}
