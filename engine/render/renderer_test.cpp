#include "engine/renderer.h"

#include <glm/mat4x4.hpp>

#include "testing/picture.h"

using namespace engine;

namespace {
const Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

// Two squares, one above the other. The upper one belongs to the second bone.
TEST_F(PictureTest, SkinFollowsItsBones) {
  Mesh band;
  const auto upper = [](float share) { return Mesh::Weights{{0, 1, 0, 0}, {1 - share, share, 0, 0}}; };
  for (const float y : {-1.0f, 0.0f, 1.0f})
    for (const float x : {-0.25f, 0.25f}) band.positions.emplace_back(x, y, 0);
  band.weights = {upper(0), upper(0), upper(0.5f), upper(0.5f), upper(1), upper(1)};
  band.triangles = {{0, 2, 3, 0, 3, 1, 2, 4, 5, 2, 5, 3}};
  band.bindPoses = {mat4(1), mat4(1)};
  band.Changed();

  MakeCamera();
  const auto body = MakeSquare(kGreen);
  const auto root = GameObject::Make("Root"), tip = GameObject::Make("Tip", root);
  body->mesh = &band;
  body->bones = {root, tip};
  body->Object()->localPosition = {50, 0, 0};  // does nothing, because only the bones move a skinned mesh
  Draw();
  EXPECT_EQ(At(32, 4), kGreenPixel);
  EXPECT_EQ(At(32, 60), kGreenPixel);

  tip->localPosition.x = 0.5f;
  Draw();
  EXPECT_EQ(At(32, 4), kGreenPixel);
  EXPECT_EQ(At(32, 60), kBlackPixel);
  EXPECT_EQ(At(47, 60), kGreenPixel);
  EXPECT_EQ(At(40, 33), kGreenPixel) << "between both";
  const Bounds bounds = body->WorldBounds();
  EXPECT_EQ(bounds.center + bounds.size * 0.5f, vec3(0.75f, 1, 0));

  // The other renderer has bones of its own. A missing bone is replaced by the renderer's object.
  const auto other = MakeSquare(kRed);
  const auto left = GameObject::Make("Left");
  left->localPosition = {-0.5f, 0, 0};
  other->mesh = &band;
  other->bones = {left, left};
  Draw();
  EXPECT_EQ(At(16, 4), kRedPixel);
  EXPECT_EQ(At(16, 60), kRedPixel);
  EXPECT_EQ(At(32, 4), kGreenPixel);
  left->Destroy();
  other->Object()->localPosition.x = 0.75f;
  Draw();
  EXPECT_EQ(At(56, 4), kRedPixel);
}

TEST_F(PictureTest, MeshesChangeAndRefuseWhatDoesNotFit) {
  MakeCamera();
  MakeSquare(kRed);
  Draw();
  square->colors.assign(4, kGreen);
  square->Changed();
  Draw();
  EXPECT_EQ(At(32, 32), kBlackPixel) << "red times green";
  square->colors.clear();
  for (vec3& place : square->positions) place.x += 0.5f;
  square->Changed();
  Draw();
  EXPECT_EQ(At(40, 32), kRedPixel);
  EXPECT_EQ(At(24, 32), kBlackPixel);
  square->triangles[0].push_back(4);
  EXPECT_THROW(square->Changed(), std::exception);
  square->triangles[0].pop_back();
  square->normals.resize(3);
  EXPECT_THROW(square->Changed(), std::exception);
}

TEST_F(PictureTest, SpritesAndLinesAreDrawn) {
  // Red and green below, blue and white above.
  const std::array<uint32_t, 4> colors{0xff0000ff, 0xff00ff00, 0xffff0000, 0xffffffff};
  const Own<Texture> texture = Texture::Make(2, 2, Pixels::Rgba8, std::as_bytes(std::span(colors)));
  texture->isSmooth = false;
  Sprite sprite;
  sprite.texture = texture;
  sprite.pixels = {{1, 0}, {1, 2}};
  sprite.pivot = {0, 0.5f};
  sprite.scale = 2;
  MakeCamera();
  const Ref<SpriteRenderer> shown = GameObject::Make("Sprite")->Add<SpriteRenderer>();
  shown->sprite = &sprite;
  Draw();
  EXPECT_EQ(At(40, 20), kGreenPixel);
  EXPECT_EQ(At(40, 40), (Rgba{255, 255, 255, 255}));
  EXPECT_EQ(At(30, 20), kBlackPixel);
  EXPECT_EQ(At(50, 20), kBlackPixel);
  shown->color = {1, 0, 0, 1};
  Draw();
  EXPECT_EQ(At(40, 40), kRedPixel);
  EXPECT_EQ(At(40, 20), kBlackPixel);
  shown->isVisible = false;

  const Ref<LineRenderer> line = GameObject::Make("Line")->Add<LineRenderer>();
  line->points = {{-1, -0.5f, 0}, {0.5f, -0.5f, 0}, {0.5f, 1, 0}};
  line->width = 0.25f;
  line->from = line->to = kBlue;
  Draw();
  for (const vec2 inside : {vec2(4, 16), vec2(30, 13), vec2(30, 18), vec2(48, 30), vec2(48, 60)})
    EXPECT_EQ(At(int(inside.x), int(inside.y)), kBluePixel) << inside.x << " " << inside.y;
  EXPECT_EQ(At(30, 24), kBlackPixel);
}

TEST_F(PictureTest, ParticlesComeRiseAndGo) {
  SeedRandom(1);
  MakeCamera();
  const Ref<GameObject> object = GameObject::Make("Fountain");
  object->SetLocalAngles({270, 0, 0});  // points upwards
  const Ref<Particles> fountain = object->Add<Particles>();
  Emission& e = fountain->emission;
  EXPECT_FALSE(fountain->AnyAlive());
  e.perSecond = 0;
  e.burst = 20;
  e.most = 10;
  e.loops = false;
  e.spread = 0;
  e.speed = vec2(0.6f);
  e.size = vec2(0.5f);
  e.colors = {kRed, kRed, kGreen, kGreen};
  fountain->Play();
  Draw();
  EXPECT_TRUE(fountain->AnyAlive());
  EXPECT_EQ(At(32, 32), kRedPixel);
  for (int i = 0; i < 28; ++i) Draw();
  EXPECT_EQ(At(32, 32 + 18), kGreenPixel);
  EXPECT_EQ(At(32, 32), kBlackPixel);
  for (int i = 0; i < 3; ++i) Draw();
  EXPECT_FALSE(fountain->AnyAlive());

  e.perSecond = 60;
  e.burst = 0;
  e.loops = true;
  fountain->rate = 0.5f;
  fountain->Play();
  for (int i = 0; i < 20; ++i) Draw();
  EXPECT_TRUE(fountain->AnyAlive());
  fountain->SetEnabled(false);
  for (int i = 0; i < 60; ++i) Draw();
  EXPECT_TRUE(fountain->AnyAlive()) << "a pause leaves them in the air";
  fountain->SetEnabled(true);
  fountain->Stop(true);
  EXPECT_FALSE(fountain->AnyAlive());
}

TEST_F(PictureTest, LooksAreDrawnAheadUnseen) {
  const auto hidden = MakeSquare(kRed);
  const auto twin = MakeSquare(kBlue), other = MakeSquare(kBlue, {0, 0, 0}, 1, "Sprite");
  for (const auto& below : {twin, other}) below->Object()->SetParent(hidden->Object(), Keep::Local);
  hidden->Object()->SetActive(false);
  const Own<Texture> target = Texture::Target(64, 64);
  SetTarget(target, Camera::DepthAndColor, kGreen);
  Task ahead = DrawAhead(hidden->Object(), target);
  int frames = 0;
  for (; ahead.Step(); ++frames) Draw();
  EXPECT_GT(frames, 0);
  EXPECT_EQ(At(32, 32, target), kGreenPixel);
  Task again = DrawAhead(hidden->Object(), target);
  EXPECT_FALSE(again.Step());
  const Own<Texture> odd = Texture::Make(3, 1, Pixels::Rgba8, {});
  twin->OwnMaterial().Set("_MainTex", odd);
  Task more = DrawAhead(hidden->Object(), target);
  EXPECT_TRUE(more.Step()) << "drivers have code of its own for such sizes";
}
}  // namespace
