#include "game/stage/effects/floor_lights.h"

#include <algorithm>
#include <utility>

#include "engine/frame.h"
#include "game/stage/effects/floor_mark.h"

namespace Live {
REGISTER(FloorLights)

void FloorLights::Awake() {
  constexpr float detail = 20;  // pixels for each metre; lamps have soft edges
  constexpr int most = 512;
  const Bounds floor = Object()->Get<MeshRenderer>()->WorldBounds();
  const vec2 size{std::max(floor.size.x, 0.1f), std::max(floor.size.z, 0.1f)};
  const auto pixels = [](float metres) { return Clamp(Ceil(metres * detail), 1, most); };
  picture_ = Texture::Target(pixels(size.x), pixels(size.y), Pixels::Rgba8, 0);
  Material::Globals().Set("_gFloorArea", vec4(vec2(floor.center.x, floor.center.z) - size / 2.0f, 1.0f / size));
  Material::Globals().Set("_gFloorLights", picture_);
  Camera::AnyCulling.Add(this, &FloorLights::Draw);
}

void FloorLights::Draw(Camera& camera) {
  if (drawnIn_ == Now.frame || !Object()->IsActiveInHierarchy()) return;
  if (!camera.Sees(Object()->Get<MeshRenderer>()->WorldBounds())) return;
  drawnIn_ = Now.frame;
  bool isDark = true;
  for (const FloorMark& mark : FloorMark::All()) isDark &= !mark.isLit;
  if (std::exchange(isDark_, isDark) && isDark) return;
  SetTarget(picture_, Camera::DepthAndColor, kClear);
  for (FloorMark& mark : FloorMark::All())
    if (mark.isLit) DrawRenderer(mark, mark.OwnMaterial());
}
}  // namespace Live
