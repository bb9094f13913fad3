// A small screen whose pixels tests read.
#pragma once

#include <gtest/gtest.h>

#include "engine/camera.h"
#include "engine/platform/screen.h"
#include "engine/render/draw.h"
#include "engine/world.h"

namespace engine {
// Draws simple scenes on a screen of 64 x 64 pixels and reads single pixels back as Rgba values. A
// test makes a camera and squares, calls Draw for a frame, and then compares what At returns. The
// fixture owns the mesh and the materials, and as members they are released only after its
// destructor has unloaded the scene that uses them.
struct Rgba {
  uint8_t r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Rgba&) const = default;
  friend void PrintTo(const Rgba& c, std::ostream* out) { *out << Format("{0} {1} {2} {3}", c.r, c.g, c.b, c.a); }
};
inline constexpr Rgba kRedPixel{255, 0, 0, 255}, kGreenPixel{0, 255, 0, 255}, kBluePixel{0, 0, 255, 255},
    kBlackPixel{0, 0, 0, 255};

class PictureTest : public testing::Test {
 protected:
  PictureTest() {
    Screen::Open({.width = 64, .height = 64});
    EXPECT_TRUE(GlIsThere());
  }
  ~PictureTest() override {
    EXPECT_EQ(gl.GetError(), GLenum(GL_NO_ERROR));
    scene->Unload();
    World::Step();
  }
  static void Draw() { World::Step(Now.real + Now.delta, true); }
  // As usual in OpenGL, x and y count from the lower left corner.
  static Rgba At(int x, int y, Ref<Texture> of = nullptr) {
    SetTarget(of);
    Drawing::BindTarget();
    Rgba pixel;
    // The four bytes of Rgba lie in the order of GL_RGBA, so the pixel can be written straight
    // into it.
    gl.ReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
    return pixel;
  }

  // Two metres high and wide, in the middle of the picture.
  Ref<Camera> MakeCamera(float depth = 0) {
    const Ref<Camera> made = GameObject::Make("Camera")->Add<Camera>();
    made->Object()->localPosition.z = -5;
    // Two metres on 64 pixels make 32 pixels per metre, so a square of size 1 in the middle covers
    // pixels 16 to 47.
    made->halfHeight = 1;
    made->depth = depth;
    return made;
  }
  // A square of one color that faces the camera.
  Ref<MeshRenderer> MakeSquare(const Color& color, vec3 place = {0, 0, 0}, float size = 1,
                               std::string_view shader = "Surface") {
    // All squares share this mesh; place and size come from their objects.
    if (!square) {
      square = Own(new Mesh);
      square->positions = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
      square->uv[0] = {{0, 0, 0, 0}, {0, 1, 0, 0}, {1, 1, 0, 0}, {1, 0, 0, 0}};
      square->triangles = {{0, 1, 2, 0, 2, 3}};
      square->Changed();
    }
    const Ref<MeshRenderer> made = GameObject::Make("Square")->Add<MeshRenderer>();
    made->mesh = square;
    made->Object()->localPosition = place;
    made->Object()->localScale = vec3(size);
    // Each square has its own material, so that its color does not change the others.
    materials.push_back(Material::Make(shader));
    materials.back()->Set("_Color", color);
    made->materials = {materials.back()};
    return made;
  }

  Ref<Scene> scene = [] {
    const Ref<Scene> made = Scene::Make("Test");
    made->MakeActive();
    return made;
  }();
  Own<Mesh> square;
  std::vector<Own<Material>> materials;
};
}  // namespace engine
