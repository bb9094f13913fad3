#include <glm/mat4x4.hpp>

#include "engine/canvas.h"
#include "testing/picture.h"

using namespace engine;

namespace {
const Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

// Left-handed: x is right, y is up, z points away from the camera. Clockwise triangles are visible, also on mirrored
// objects.
TEST_F(PictureTest, TheWorldStandsInThePictureAsItShould) {
  const Ref<Camera> camera = MakeCamera();
  MakeSquare(kRed, {0.5f, 0.5f, 0}, 0.5f);
  MakeSquare(kGreen, {-0.5f, 0.5f, 0}, 0.5f);
  const auto back = MakeSquare(kBlue, {0, -0.5f, 3}, 0.5f);
  Draw();
  EXPECT_EQ(At(48, 48), kRedPixel);
  EXPECT_EQ(At(16, 48), kGreenPixel);
  EXPECT_EQ(At(32, 16), kBluePixel);
  EXPECT_EQ(At(1, 1), kBlackPixel);

  back->Object()->SetLocalAngles({0, 180, 0});
  Draw();
  EXPECT_EQ(At(32, 16), kBlackPixel) << "seen from behind";
  back->Object()->SetLocalAngles({0, 0, 0});
  back->Object()->localScale.x = -0.5f;
  Draw();
  EXPECT_EQ(At(32, 16), kBluePixel) << "mirrored";

  camera->halfHeight = 0;  // with perspective, seen from the side
  camera->Object()->localPosition = {5, 0.5f, 0};
  camera->Object()->SetLocalAngles({0, 270, 0});
  MakeSquare(kGreen, {0, 0.5f, 1}, 1)->Object()->SetLocalAngles({0, 270, 0});
  Draw();
  EXPECT_EQ(At(43, 32), kGreenPixel) << "forward is right of who looks to the left";
  const vec3 pixel = camera->ToScreen({0, 0.5f, 1});
  EXPECT_NEAR(pixel.x, 43, 1);
  EXPECT_NEAR(pixel.z, 5, 1e-4);
  EXPECT_NEAR(camera->ToWorld(pixel).z, 1, 1e-4);
}

TEST_F(PictureTest, WhatIsNearerHidesAndWhatIsBlendedComesLast) {
  MakeCamera();
  MakeSquare(kGreen, {0, 0, 1});
  MakeSquare(kRed, {0, 0, 2});
  Draw();
  EXPECT_EQ(At(32, 32), kGreenPixel);

  const auto glass = MakeSquare({0, 0, 1, 0.2f}, {0, 0, 0}, 1, "Sprite");
  Draw();
  EXPECT_EQ(At(32, 32), (Rgba{0, 204, 51, 255}));
  glass->Object()->localPosition.z = 3;
  Draw();
  EXPECT_EQ(At(32, 32), kGreenPixel);

  // Distant objects are drawn first, then the order counts. Both count less than the queue.
  const auto front = MakeSquare(kRed, {0, 0, -1}, 1, "Sprite"), back = MakeSquare(kBlue, {0, 0, 0}, 1, "Sprite");
  front->order = 0;
  Draw();
  EXPECT_EQ(At(32, 32), kRedPixel);
  back->Object()->localPosition.z = -1;
  front->order = 1;
  Draw();
  EXPECT_EQ(At(32, 32), kRedPixel);
  back->order = 2;
  Draw();
  EXPECT_EQ(At(32, 32), kBluePixel);
  front->materials[0]->queue = 1;
  Draw();
  EXPECT_EQ(At(32, 32), kRedPixel);
}

TEST_F(PictureTest, CamerasDrawTheirLayersInOrderOfDepth) {
  const Ref<Camera> late = MakeCamera(5), early = MakeCamera(1);
  late->layers = 1 << 3;
  late->clear = Camera::Depth;
  early->layers = ~late->layers;
  MakeSquare(kGreen, {0, 0, 0});
  const auto behind = MakeSquare(kRed, {0.25f, 0, 1});
  behind->Object()->layer = 3;
  Draw();
  EXPECT_EQ(At(20, 32), kGreenPixel);
  EXPECT_EQ(At(32, 32), kRedPixel) << "a depth of its own";

  behind->SetEnabled(false);
  Draw();
  EXPECT_EQ(At(32, 32), kRedPixel) << "a pause leaves the picture";
  behind->isVisible = false;
  Draw();
  EXPECT_EQ(At(32, 32), kGreenPixel);
  behind->isVisible = true;
  behind->Object()->Destroy();
  Draw();
  EXPECT_EQ(At(32, 32), kGreenPixel);
  late->clear = Camera::DepthAndColor;
  late->background = kBlue;
  Draw();
  EXPECT_EQ(At(32, 32), kBluePixel);
  late->SetEnabled(false);
  Draw();
  EXPECT_EQ(At(32, 32), kGreenPixel);
}

TEST_F(PictureTest, AnInvisibleSceneLivesUnseen) {
  MakeCamera();
  const Ref<Scene> shown = Scene::Active(), next = Scene::Make("next");
  next->SetVisible(false);
  next->MakeActive();
  MakeCamera(1)->background = kBlue;
  MakeSquare(kRed);
  const Ref<GameObject> canvas = GameObject::Make("Canvas");
  canvas->Add<Canvas>();
  GameObject::Make("Image", canvas)->Add<Image>()->color = kGreen;
  canvas->Child(0)->size = {2000, 2000};
  Draw();
  EXPECT_EQ(At(32, 32), kBlackPixel);
  next->SetVisible(true);
  Draw();
  EXPECT_EQ(At(32, 32), kGreenPixel);
  canvas->Destroy();
  Draw();
  EXPECT_EQ(At(32, 32), kRedPixel);
  next->Unload();
  shown->MakeActive();
}

TEST_F(PictureTest, ListenersOfACameraChangeTheDrawUnderWay) {
  const Ref<Camera> camera = MakeCamera(), other = MakeCamera(1);
  const Own<Texture> target = Texture::Target(32, 32);
  const auto square = MakeSquare(kGreen);
  std::string calls;
  other->clear = Camera::Nothing;
  other->layers = 0;
  camera->Culling.Add(scene, [&](Camera& c) {
    calls += "culling ";
    c.target = target;
  });
  Camera::AnyCulling.Add(scene, [&](Camera& c) { calls += c.depth == 0 ? "any " : "other "; });
  camera->Drawing.Add(scene, [&](Camera&) { calls += "drawing "; });
  square->Drawing.Add(scene, [&](Camera& c) {
    calls += "square ";
    square->OwnMaterial().Set("_Color", c.Size().x == 32 ? kRed : kBlue);
  });
  camera->OpaqueDrawn.Add(scene, [&](Camera&) { calls += "opaque "; });
  camera->Drawn.Add(scene, [&](Camera& c) {
    calls += "drawn ";
    DrawFullScreen(c.target, nullptr);
  });
  Draw();
  EXPECT_EQ(calls, "culling any drawing square opaque drawn other ");
  EXPECT_EQ(At(16, 16, target), kRedPixel);
  EXPECT_EQ(At(32, 32), kRedPixel);
  EXPECT_EQ(At(1, 1), kBlackPixel);

  calls.clear();
  camera->Culling.Add(scene, [&](Camera& c) { c.SetEnabled(false); });
  Draw();
  EXPECT_EQ(calls, "culling any other ");
}

TEST_F(PictureTest, ANewTargetGetsThePictureFromItsFirstPassOn) {
  const Ref<Camera> camera = MakeCamera();
  const Own<Texture> picture = Texture::Target(64, 64, Pixels::Rgba8, 24, 4), small = Texture::Target(16, 16),
                     copy = Texture::Target(64, 64);
  MakeSquare(kGreen);
  camera->target = picture;
  camera->Drawn.Add(scene, [&](Camera&) {
    DrawFullScreen(picture, small);
    DrawFullScreen(picture, copy);
    DrawFullScreen(copy, nullptr);
  });
  Draw();
  EXPECT_EQ(At(8, 8, small), kGreenPixel);
  EXPECT_EQ(At(32, 32, copy), kGreenPixel);
  EXPECT_EQ(At(32, 32), kGreenPixel);
  EXPECT_EQ(At(1, 1), kBlackPixel);
}

TEST_F(PictureTest, AStageIsDrawnAfterThoseWhoCoverIt) {
  MakeCamera();
  const auto stage = MakeSquare(kGreen, {0, -0.5f, 0}, 4), dancer = MakeSquare(kRed, {0, 0, 1});
  stage->Object()->SetLocalAngles({90, 0, 0});
  std::string calls;
  stage->Drawing.Add(scene, [&](Camera&) { calls += "stage "; });
  dancer->Drawing.Add(scene, [&](Camera&) { calls += "dancer "; });
  Draw();
  EXPECT_EQ(calls, "dancer stage ");
}
}  // namespace
