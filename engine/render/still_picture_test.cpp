#include "engine/render/still_picture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>

#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/maths.h"
#include "engine/stroke.h"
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
  const OnlyChanges onlyChanges;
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
    EXPECT_TRUE(IsPictureRight()) << what;
    EXPECT_EQ(At(32, 32), seen) << what;
  }
}

// A spot that nobody has drawn shows which pixels are drawn again.
TEST_F(StillPictureTest, OnlyDrawsWhatChangesOnACanvas) {
  MakeSquare(kBlue, {0, 0, 1}, 4);
  const Ref<Canvas> canvas = GameObject::Make("Canvas")->Add<Canvas>();
  for (const float x : {-300.0f, 300.0f}) {
    const Ref<Image> image = GameObject::Make("Image", canvas->Object())->Add<Image>();
    image->Object()->size = {200, 200};
    image->Object()->localPosition.x = x;
  }
  const auto grow = [&] {
    const Ref<GameObject> growing = canvas->Object()->Children()[0];
    growing->localScale.x = growing->localScale.x == 1 ? 1.2f : 1.0f;
    Draw();
    EXPECT_TRUE(StillPicture::IsNew());
  };
  const auto hasSpot = [&](int x, int y) {
    EXPECT_TRUE(Rests());
    grow();  // after a whole picture, nobody knows yet what the canvas has shown
    glBindFramebuffer(GL_FRAMEBUFFER, Screen::Framebuffer());
    glEnable(GL_SCISSOR_TEST);
    glScissor(x, y, 1, 1);
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
    grow();
    return At(x, y) == kRedPixel;
  };
  EXPECT_TRUE(hasSpot(5, 5));
  EXPECT_TRUE(hasSpot(47, 32)) << "the other picture";
  EXPECT_FALSE(hasSpot(17, 32));
}

// Things of all kinds come, go and change, one after another and several at once.
TEST_F(StillPictureTest, IsAlwaysWhatAWholePictureWouldBe) {
  SeedRandom(7);
  const auto any = [](float from, float to) { return RandomFloat(from, to); };
  const auto color = [&] { return Color(any(0, 1), any(0, 1), any(0, 1), std::min(any(0.2f, 1.5f), 1.0f)); };
  const Ref<Canvas> canvas = GameObject::Make("Canvas")->Add<Canvas>();
  const Own<Texture> picture = Texture::Make(1, 1, Pixels::Rgba8, {});
  std::vector<Ref<GameObject>> things;
  for (int i = 0; i < 12; ++i) {
    const bool isBlended = i % 3;
    things.push_back(MakeSquare(color(), {}, any(0.1f, 0.6f), isBlended ? "Sprite" : "Surface")->Object());
  }
  for (int i = 0; i < 12; ++i) {
    const Ref<GameObject> parent = i % 4 ? things.back() : canvas->Object();
    things.push_back(GameObject::Make("Image", parent));
    things.back()->size = {any(100, 500), any(100, 500)};
    things.back()->Add<Image>()->color = color();
    if (i % 4 == 0) things.back()->Add<Group>();
    if (i % 4 == 1) things.back()->Get<Image>()->texture = picture;
    if (i % 4 != 2) continue;
    const Ref<Stroke> line = GameObject::Make("Line", parent)->Add<Stroke>();  // of many triangles
    for (int k = 0; k < 30; ++k) line->points.emplace_back(any(-600, 600), any(-300, 300));
    line->turn = 50;
    line->color = color();
    things.push_back(line->Object());
  }
  int partly = 0;
  for (int frame = 0; frame < 400; ++frame) {
    for (int i = RandomInt(0, 4); i > 0; --i) {
      const Ref<GameObject> thing = things[size_t(RandomInt(0, int(things.size())))];
      const Ref<Widget> image = thing->Get<Widget>();
      const float reach = image ? 300 : 1;
      switch (RandomInt(0, 5)) {
        case 0: thing->localPosition = {any(-reach, reach), any(-reach, reach), 0}; break;
        case 1: thing->SetActive(!thing->IsActive()); break;
        case 2: thing->MoveToLast(); break;
        case 3:
          if (image) image->color = color();
          else thing->Get<MeshRenderer>()->OwnMaterial().Set("_Color", color());
          break;
        default:
          if (const Ref<Group> group = thing->Get<Group>()) group->alpha = any(0, 1.5f);
          else if (frame % 10 == 0) picture->Write(std::as_bytes(std::span(&kGreenPixel, 1)));
      }
    }
    Draw();
    partly += StillPicture::IsNew();
    ASSERT_TRUE(IsPictureRight()) << "frame " << frame;
  }
  EXPECT_GT(partly, 100);
}

TEST_F(StillPictureTest, KeepsWhatLiesBehindAMovement) {
  const Ref<MeshRenderer> behind = MakeSquare(kBlue, {0.1f, 0.1f, 1}, 0.5f);
  camera->depth = Canvas::screenDepth - 1;
  const Ref<Canvas> canvas = GameObject::Make("Canvas")->Add<Canvas>();
  const Ref<Image> moving = GameObject::Make("Image", canvas->Object())->Add<Image>();
  moving->color = {0, 1, 0, 0.5f};
  moving->Object()->size = {200, 200};
  for (int frame = 0; frame < 100; ++frame) {
    if (frame == 50) behind->OwnMaterial().Set("_Color", kRed);
    moving->Object()->localPosition.x = 4 * float(frame) - 200;
    Draw();
    ASSERT_TRUE(IsPictureRight()) << "frame " << frame;
  }
}

// Two things sway among others, which change from time to time below and above them.
TEST_F(StillPictureTest, KeepsWhatLiesBelowAMovement) {
  Screen::Open({.width = 640, .height = 360});
  SeedRandom(7);
  const auto any = [](float from, float to) { return RandomFloat(from, to); };
  const Ref<Canvas> canvas = GameObject::Make("Canvas")->Add<Canvas>();
  const Own<Texture> pictures[] = {Texture::Make(1, 1, Pixels::Rgba8, {}), Texture::Make(1, 1, Pixels::Rgba8, {})};
  pictures[1]->Write(std::as_bytes(std::span(&kGreenPixel, 1)));
  std::vector<Ref<Image>> images;
  for (int i = 0; i < 12; ++i) {
    images.push_back(GameObject::Make("Image", canvas->Object())->Add<Image>());
    images.back()->Object()->size = {any(100, 400), any(100, 400)};
    images.back()->Object()->localPosition = {any(-600, 600), any(-300, 300), 0};
    images.back()->color = {any(0, 1), any(0, 1), any(0, 1), any(0.2f, 1)};
  }
  for (const size_t i : {4, 9}) images[i]->Object()->size = {90, 90};
  images[4]->texture = pictures[0];
  images[3]->Object()->size = {30, 30};  // completely below it
  images[3]->Object()->localPosition = images[4]->Object()->localPosition;
  for (int frame = 0; frame < 1200; ++frame) {
    for (const size_t i : {4, 9}) images[i]->Object()->localScale.x = frame % 2 ? 1.1f : 1;
    const auto other = size_t(frame % 60 < 30 ? 3 : RandomInt(0, 12));
    if (frame % 30 == 20) images[other]->color.g = any(0, 1);
    if (frame % 90 == 51) images[other]->Object()->localPosition.x = any(-600, 600);
    if (frame % 90 == 82) images[4]->texture = pictures[frame / 90 % 2];
    Draw();
    ASSERT_TRUE(StillPicture::IsNew());
    if (frame % 30 == 24) ASSERT_TRUE(IsPictureRight()) << "frame " << frame;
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

TEST_F(StillPictureTest, RestsWhenSomethingUnseenIsDeleted) {
  MakeSquare(kRed);
  GameObject::Make("Canvas")->Add<Canvas>();
  const Ref<Canvas> canvas = GameObject::Make("Unseen")->Add<Canvas>();
  GameObject::Make("Image", canvas->Object())->Add<Image>()->Object()->localPosition.x = 5000;
  ASSERT_TRUE(Rests());
  canvas->Object()->Destroy();
  for (int i = 0; i < 3; ++i) {
    Draw();
    EXPECT_FALSE(StillPicture::IsNew());
  }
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
