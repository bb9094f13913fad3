#include "engine/render/models/shapes.h"

#include <cmath>

#include "testing/picture.h"

using namespace engine;

namespace {
void Corners(ShapeBuffer& buffer, vec2 from, vec2 to, uint32_t color, uint32_t edge = 0, vec2 field = {0, 0}) {
  const auto first = uint32_t(buffer.corners.size());
  for (const vec2 at : {vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)})
    buffer.corners.push_back({vec3(from + (to - from) * at, 0), at, color, edge, field});
  for (const uint32_t i : {0u, 1u, 2u, 0u, 2u, 3u}) buffer.indices.push_back(first + i);
}

TEST_F(PictureTest, CanvasesDrawPicturesAndTexts) {
  // The distance field of a disc with a radius of 8. It goes from 0 to 1 over 16 of its 32 texels.
  std::vector<uint8_t> disc(32 * 32);
  for (int i = 0; i < 32 * 32; ++i) {
    const float distance = std::hypot(float(i % 32) - 15.5f, float(i / 32) - 15.5f);
    disc[size_t(i)] = uint8_t(Clamp01(0.5f + (8 - distance) / 16) * 255);
  }
  const Own<Texture> field = Texture::Make(32, 32, Pixels::R8, std::as_bytes(std::span(disc)));
  ShapeBuffer buffer;
  Corners(buffer, {0, 0}, {64, 64}, 0x80ff0000);  // half transparent blue
  // Red with a green outline of 4 texels.
  Corners(buffer, {0, 0}, {64, 64}, 0xff0000ff, 0xff00ff00, {16, 4 / 16.0f});
  buffer.Write();

  const Ref<Camera> camera = MakeCamera();
  camera->background = kWhite;
  camera->Drawn.Add(scene, [&](Camera&) {
    const mat4 pixels{{2 / 64.0f, 0, 0, 0}, {0, 2 / 64.0f, 0, 0}, {0, 0, 1, 0}, {-1, -1, 0, 1}};
    const Rect left{{0, 0}, {32, 64}};
    DrawShapes(buffer, {.end = 6, .toWorld = &pixels, .inside = &left});
    DrawShapes(buffer, {.begin = 6, .end = 12, .texture = &*field, .isText = true, .toWorld = &pixels});
  });
  Draw();
  EXPECT_EQ(At(2, 2), (Rgba{127, 127, 255, 255}));
  EXPECT_EQ(At(61, 61), (Rgba{255, 255, 255, 255}));
  EXPECT_EQ(At(32, 32), kRedPixel);
  EXPECT_EQ(At(32, 45), kRedPixel);
  EXPECT_EQ(At(32, 50), kGreenPixel) << "16 pixels from the middle the outline begins";
  EXPECT_EQ(At(32, 54), kGreenPixel);
  EXPECT_EQ(At(40, 60), (Rgba{255, 255, 255, 255}));
}
}  // namespace
