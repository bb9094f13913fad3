#include "game/stage/effects/light_map_volume.h"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/camera.h"

namespace Live {
REGISTER(LightMapVolume)

static constexpr float kFloorLight = 0.52f;  // brightness of a spot with alpha 1
static constexpr vec2 kStageFrom{-5.5f, -4.5f}, kStageTo{5.5f, 4};

void LightMapVolume::Awake() {
  cone_ = Object()->GetBelow<MeshRenderer>(Search::All);
  floor_ = FloorMark::Make(Object()->Parent(), 0.008f);
  floor_->isVisible = false;
}

static std::vector<Ref<LightMapVolume>>& Enabled() {
  static std::vector<Ref<LightMapVolume>> all;
  return all;
}
void LightMapVolume::OnEnable() { Enabled().emplace_back(this); }
void LightMapVolume::OnDisable() {
  std::erase_if(Enabled(), [this](const auto& one) { return !one || one == this; });
  if (floor_) floor_->isVisible = false;
}

float LightMapVolume::Spread() const { return std::tan(glm::radians(Clamp(fov, 1.0f, 170.0f) / 2)); }

Ref<LightMapVolume> LightMapVolume::Lighting(const vec3& hips) {
  constexpr float size = 0.7f;
  for (const Ref<LightMapVolume>& lamp : Enabled()) {
    if (!lamp || lamp->volumeAlpha <= 0 || vec3(lamp->modelColor) == vec3(0)) continue;
    const vec3 way = lamp->Direction(), to = hips - lamp->Object()->Position();
    const float depth = glm::dot(to, way);
    if (depth > lamp->nearLength && depth < lamp->farLength + size &&
        glm::distance(to, way * depth) < depth * lamp->Spread() + size)
      return lamp;
  }
  return nullptr;
}

void LightMapVolume::LateUpdate() {
  // The cones of the lamps in front cover the whole picture and are hardly visible.
  const int minimumQuality = Object()->Position().z > 0 ? 2 : 1;
  cone_->isVisible = Quality() >= minimumQuality && volumeAlpha > 0.01f;
  if (cone_->isVisible) cone_->OwnMaterial().Set("_Color", volumeColor * volumeAlpha);
  LightFloor();
}

void LightMapVolume::LightFloor() {
  const vec3 position = Object()->Position(), direction = Direction();
  Color light = kClear;
  float distance = 0;
  vec3 hit(0);
  if (direction.y < -0.1f) {
    distance = position.y / -direction.y;
    hit = position + direction * distance;
    if (hit.x > kStageFrom.x && hit.x < kStageTo.x && hit.z > kStageFrom.y && hit.z < kStageTo.y)
      light = vec4(vec3(floorColor) * floorColor.a * kFloorLight, 0);
  }
  const float radius = distance * Spread();
  floor_->Show(hit, direction, {radius / std::max(-direction.y, 0.1f), radius}, light);
}
}  // namespace Live
