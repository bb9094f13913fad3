/*
 * Draws small scenes through the finishing camera and reads single pixels of the result. Most
 * tests call Stand first, which makes the camera, its parameters and the square, and then change
 * parameters or the quality before they draw again.
 */
#include "game/stage/render/render_camera_fix3d.h"

#include "engine/value.h"
#include "game/stage/render/render_parameters.h"
#include "testing/picture.h"

using namespace Live;

namespace {
// A green square fills the right half of the picture, in front of black.
class FinishedPicture : public PictureTest {
 protected:
  void Stand(float distance, const Color& color = {0, 1, 0, 1}) {
    const Ref<Camera> camera = MakeCamera();
    parameter = camera->Object()->Add<RenderSceneParameter>();
    SetMember(*camera->Object()->Add<RenderCameraFix3D>(), "strength", 0.0f);  // no glow
    // With size 2 around x = 1 its left edge is at x = 0. Stand(7) puts it at z = 2, behind a
    // dofFarEnd of 6, and Stand(3) at z = -2, before it.
    MakeSquare(color, {1, 0, distance - 5}, 2);
  }
  Rgba BesideTheEdge() {
    Draw();
    // This pixel is just left of the edge, so green gets here only by blurring.
    return At(30, 32);
  }
  // Read when the fixture is constructed, before SetUp changes the quality, so TearDown can
  // restore it.
  const int usual = Quality();
  void SetUp() override { SetQuality(3); }
  void TearDown() override { SetQuality(usual); }
  Ref<RenderSceneParameter> parameter;
};

TEST_F(FinishedPicture, IsSoftBehindItsFocus) {
  Stand(7);
  EXPECT_EQ(BesideTheEdge(), kBlackPixel);
  parameter->dofFarKind = DofFarKind::Low;
  parameter->dofFarEnd = 6;
  EXPECT_GT(BesideTheEdge().g, 20);
  SetQuality(1);
  EXPECT_EQ(BesideTheEdge(), kBlackPixel) << "it would take too long";
}

TEST_F(FinishedPicture, IsSharpInFocus) {
  Stand(3);
  parameter->dofFarKind = DofFarKind::High;
  parameter->dofFarEnd = 6;
  Draw();
  EXPECT_EQ(At(40, 32), kGreenPixel);
}

TEST_F(FinishedPicture, IsAlsoShownOnScreensOfTheStage) {
  Stand(5);
  for (const int quality : {1, 3}) {
    SetQuality(quality);
    Ref<Texture> sharp, coarse;
    // At quality 1 the first request gets nothing, but makes the next draw fill the textures.
    // Later rounds receive them.
    for (int i = 0; i < 3; ++i) {
      sharp = RenderCameraFix3D::BackScreen(true);
      coarse = RenderCameraFix3D::BackScreen(false);
      Draw();
    }
    ASSERT_TRUE(sharp && coarse) << quality;
    EXPECT_EQ(sharp->Width(), 2 * coarse->Width());
    EXPECT_EQ(At(50, 32), kGreenPixel) << quality;
  }
  SetQuality(0);
  EXPECT_FALSE(RenderCameraFix3D::BackScreen(true));
}

TEST_F(FinishedPicture, SoftensWhatIsBright) {
  Stand(5, {0, 0.6f, 0, 1});
  SetMember(*parameter->Object()->Get<RenderCameraFix3D>(), "strength", 1.0f);
  // Measured with the same glow strength as below, so the difference comes from the diffusion
  // alone.
  const int usual = BesideTheEdge().g;
  parameter->diffusionFlag = true;
  parameter->diffusionRate = 1;
  EXPECT_GT(BesideTheEdge().g, usual + 4);
}

TEST_F(FinishedPicture, HasItsColorsGraded) {
  Stand(5);
  parameter->postCcMonochrome = 1;
  Draw();
  const Rgba grey = At(50, 32);
  EXPECT_EQ(grey.r, grey.g);
  // Pure green keeps its weight in the luma: 0.587 * 255 is about 150.
  EXPECT_NEAR(grey.g, 0.587 * 255, 2);
}

TEST_F(FinishedPicture, DancersFadeWithTheSceneButNotWithItsScenery) {
  MakeCamera();
  for (const char* shader : {"figure", "face"}) {
    const Ref<MeshRenderer> dancer = MakeSquare(kWhite, {0, 0, 0}, 3);
    const Own<Material> cloth = Material::Make(shader);
    dancer->materials = {cloth};
    RenderColorParameter& light = *RenderColorParameter::Instance();
    const auto brightness = [&](float fade, float scenery) {
      light.FadeRate = fade;
      light.SceneryRate = scenery;
      Draw();
      return int(At(32, 32).g);
    };
    const int full = brightness(1, 1);
    EXPECT_GT(full, 150) << shader;
    // If full is 200, half the scenery must leave more than 140, and half the fade less than 110.
    EXPECT_GT(brightness(1, 0.5f), full * 0.7) << shader;
    EXPECT_LT(brightness(0.5f, 1), full * 0.55) << shader;
    light.ResetParameter();
    // The next shader's square takes the same place, so this one has to be gone before it is
    // drawn.
    dancer->Object()->DestroyNow();
  }
}
}  // namespace
