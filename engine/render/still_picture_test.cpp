#include "engine/render/still_picture.h"

#include "engine/canvas.h"
#include "engine/image.h"
#include "testing/picture.h"
#include "testing/still_picture.h"

using namespace engine;

namespace {
const Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

struct StillPictureTest : PictureTest {
  // Draws until the picture rests. False: it never does.
  static bool Rests() {
    for (int i = 0; i < 10; ++i) {
      Draw();
      if (!StillPicture::IsNew()) return true;
    }
    return false;
  }
  const Ref<Camera> camera = MakeCamera();
};

TEST_F(StillPictureTest, IsDrawnWhenSomethingChanges) {
  const Ref<MeshRenderer> body = MakeSquare(kRed);
  MakeSquare(kBlue, {0, 0, 1}, 4);
  const Own<Texture> picture = Texture::Make(1, 1, Pixels::Rgba8, {});
  const Own<Material> plain = Material::Make("Surface");
  const auto write = [&](Rgba color) { picture->Write(std::as_bytes(std::span(&color, 1))); };
  plain->Set("_MainTex", picture);
  write(kRedPixel);
  const struct {
    const char* what;
    std::function<void()> change;
    Rgba seen;
  } cases[] = {
      {"a color", [&] { materials[0]->Set("_Color", kGreen); }, kGreenPixel},
      {"another material", [&] { body->materials = {plain}; }, kRedPixel},
      {"the pixels of a texture", [&] { write(kGreenPixel); }, kGreenPixel},
      {"a place", [&] { body->Object()->localPosition.x = 3; }, kBluePixel},
      {"a mesh", [&] { square->positions[0].x = -9, square->positions[1].x = -9, square->Changed(); }, kGreenPixel},
      {"visibility", [&] { body->isVisible = false; }, kBluePixel},
      {"the camera", [&] { camera->Object()->localPosition.x = 50; }, kBlackPixel},
      {"the background", [&] { camera->background = kRed; }, kRedPixel},
      {"a listener", [&] { camera->Drawn.Add(scene, [&](Camera&) { DrawFullScreen(picture, nullptr); }); },
       kGreenPixel},
      {"what a listener draws", [&] { write(kBluePixel); }, kBluePixel},
  };
  for (const auto& [what, change, seen] : cases) {
    ASSERT_TRUE(Rests()) << "before " << what;
    change();
    Draw();
    EXPECT_TRUE(StillPicture::IsNew()) << what;
    EXPECT_EQ(At(32, 32), seen) << what;
  }
}

TEST_F(StillPictureTest, RestsInAllItsParts) {
  MakeSquare({0.5f, 0.5f, 0.5f, 0.5f}, {}, 1, "Sprite");
  const Ref<Canvas> canvas = GameObject::Make("Canvas")->Add<Canvas>();
  const Ref<Image> image = GameObject::Make("Image", canvas->Object())->Add<Image>();
  image->Object()->size = {1280, 100};
  const Own<Texture> target = Texture::Target(32, 32);
  MakeCamera(-1)->target = target;
  camera->Drawn.Add(scene, [&](Camera&) { DrawFullScreen(target, nullptr, nullptr); });
  ASSERT_TRUE(Rests());
  EXPECT_TRUE(IsPictureRight());
}

// Each frame draws over the picture of the last one, so the same calls lead to another picture.
TEST_F(StillPictureTest, NeverRestsWhileItBuildsOnTheLastOne) {
  const Own<Texture> trail = Texture::Target(8, 8), other = Texture::Target(8, 8);
  const Ref<Camera> painting = MakeCamera(-1);
  MakeSquare({0.1f, 0, 0, 0.1f}, {}, 4, "Sprite");
  painting->target = trail;
  painting->clear = Camera::Nothing;
  EXPECT_FALSE(Rests());
  painting->clear = Camera::DepthAndColor;
  EXPECT_TRUE(Rests());
  camera->Drawing.Add(scene, [&](Camera&) {
    DrawFullScreen(trail, nullptr);
    DrawFullScreen(other, trail);
    DrawFullScreen(trail, other);
  });
  EXPECT_FALSE(Rests());
}

TEST_F(StillPictureTest, IsDrawnForThoseWhoAsk) {
  ASSERT_TRUE(Rests());
  StillPicture::Renew();
  Draw();
  EXPECT_TRUE(StillPicture::IsNew());
  ASSERT_TRUE(Rests());
  Screen::Open({.width = 32, .height = 64});
  Screen::Open({.width = 64, .height = 64});  // the memory of the picture is new
  Draw();
  EXPECT_TRUE(StillPicture::IsNew());
}
}  // namespace
