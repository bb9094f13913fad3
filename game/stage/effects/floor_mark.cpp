#include "game/stage/effects/floor_mark.h"

#include <algorithm>
#include <array>
#include <cmath>

#include <glm/gtc/packing.hpp>

namespace Live {
REGISTER(FloorMark)

static constexpr int kRows = 64;
static std::array<float, kRows> halfWidths;
static vec2 rows{0};  // where they begin, and how many of them are a metre

void FloorMark::SetFloor(const std::vector<vec2>& outline) {
  static auto& texture = *new Own<Texture>;
  rows = {};
  if (outline.size() < 2 || outline.back().x <= outline.front().x) return;
  rows = {outline.front().x, kRows / (outline.back().x - outline.front().x)};
  std::array<uint16_t, kRows> pixels;
  for (size_t i = 0; i < kRows; ++i) {
    const float z = rows.x + (float(i) + 0.5f) / rows.y;
    const auto after = std::ranges::upper_bound(outline.begin() + 1, outline.end() - 1, z, {}, &vec2::x);
    const vec2 from = after[-1], to = *after;
    const bool isEnd = i == 0 || i == kRows - 1;
    halfWidths[i] = isEnd ? 0 : Lerp(from.y, to.y, Clamp01((z - from.x) / std::max(to.x - from.x, 0.001f)));
    pixels[i] = glm::packHalf1x16(halfWidths[i]);
  }
  texture = Texture::Make(kRows, 1, Pixels::R16F, std::as_bytes(std::span(pixels)));
  Material::Globals().Set("_gFloorTex", texture);
}

enum class Lies { Within, Across, Outside };  // the edge of the floor
static Lies Find(const vec3& middle, float radius) {
  if (rows.y == 0) return Lies::Within;
  bool isWithin = true, isOutside = true;
  for (const float z : {middle.z - radius, middle.z - radius / 2, middle.z, middle.z + radius / 2, middle.z + radius}) {
    const int row = int(std::floor((z - rows.x) * rows.y));
    const float half = row < 0 || row >= kRows ? 0 : halfWidths[size_t(row)];
    isWithin &= std::abs(middle.x) + radius <= half;
    isOutside &= half == 0 || std::abs(middle.x) - radius >= half;
  }
  return isWithin ? Lies::Within : isOutside ? Lies::Outside : Lies::Across;
}

void FloorMark::Awake() {
  MeshRenderer::Awake();
  disc_ = Own(new Mesh);
  constexpr float side = 0.4142136f;  // half of it; an octagon around the light has a sixth less to draw than a square
  disc_->positions = {{-1, 0, -side}, {-1, 0, side}, {-side, 0, 1}, {side, 0, 1},
                      {1, 0, side},   {1, 0, -side}, {side, 0, -1}, {-side, 0, -1}};
  disc_->triangles = {{0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 7}};
  disc_->Changed();
  mesh = disc_;
  materials = {BuiltIn<Material>("stages/floor-mark")};
}

Ref<FloorMark> FloorMark::Make(Ref<GameObject> parent, float height) {
  const Ref<FloorMark> mark = GameObject::Make("FloorMark", parent)->Add<FloorMark>();
  mark->height_ = height;
  return mark;
}

void FloorMark::Show(const vec3& position, const vec3& direction, vec2 halfSize, const Color& color) {
  const Lies lies = Find(position, std::max(halfSize.x, halfSize.y));
  isVisible = color != kClear && lies != Lies::Outside;
  if (!isVisible) return;
  GameObject& object = *Object();
  object.SetPosition({position.x, height_, position.z});
  object.SetRotation(LookAlong({direction.x, 0, direction.z}));
  object.localScale = {halfSize.y, 1, halfSize.x};
  OwnMaterial().Set("_Color", color);
  OwnMaterial().Set("_Floor", lies == Lies::Within ? vec4(0) : vec4(rows.x, rows.y / kRows, 0, 0));
}
}  // namespace Live
