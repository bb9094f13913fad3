#include "game/stage/effects/light_map_volume.h"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/camera.h"
#include "engine/frame.h"

namespace Live {
REGISTER(LightMapVolume)

static constexpr int kTurns = 3;
static constexpr float kFloorLight = 0.9f;  // brightness of a spot with alpha 1

void LightMapVolume::Awake() {
  static int next = 0;
  turn_ = next++ % kTurns;
  cone_ = Object()->GetBelow<MeshRenderer>(Search::All);
  if (!cone_) MakeCone();
  floor_ = GameObject::Make("FloorMark", Object()->Parent())->Add<FloorMark>();
  Camera::AnyCulling.Add(this, &LightMapVolume::FindShadows);
}

RefList<LightMapVolume>& LightMapVolume::All() {
  static RefList<LightMapVolume> all;
  return all;
}
void LightMapVolume::OnEnable() { All().Add(this); }
void LightMapVolume::OnDisable() {
  All().Remove(this);
  if (floor_) floor_->isLit = false;
}

void LightMapVolume::SetCone(float fov, float nearLength, float farLength) {
  fov_ = Clamp(fov, 1.0f, 170.0f);
  nearLength_ = std::max(nearLength, 0.0f);
  farLength_ = std::max(farLength, nearLength_ + 0.1f);
  if (ownCone_) MakeCone();
}

void LightMapVolume::SetShape(Ref<Texture> shape, float randomRate) {
  floor_->SetShape(shape);
  cone_->OwnMaterial().Set("_RandomRate", Clamp01(randomRate));
}

// An open cone that fades on its way, from the lamp along +z.
void LightMapVolume::MakeCone() {
  constexpr uint32_t sides = 24;
  const float spread = Opening();
  ownCone_ = Own(new Mesh);
  for (uint32_t i = 0; i <= sides; ++i) {
    const float angle = float(i) / float(sides) * 6.2831853f;
    const vec3 out(std::cos(angle), std::sin(angle), 0);
    for (const bool isFar : {false, true}) {
      ownCone_->positions.push_back((out * spread + vec3(0, 0, 1)) * (isFar ? farLength_ : nearLength_));
      ownCone_->normals.push_back(Normal(out - vec3(0, 0, spread)));
      ownCone_->colors.emplace_back(1, 1, 1, isFar ? 0 : 1);
    }
    const uint32_t a = 2 * i;
    if (i < sides)
      for (const uint32_t corner : {a, a + 2, a + 1, a + 1, a + 2, a + 3}) ownCone_->triangles[0].push_back(corner);
  }
  ownCone_->Changed();
  if (!cone_) cone_ = GameObject::Make("Cone", Object())->Add<MeshRenderer>();
  cone_->mesh = ownCone_;
  cone_->materials = {BuiltIn<Material>("stages/beam")};
}

float LightMapVolume::Opening() const { return std::tan(glm::radians(fov_ / 2)); }
float LightMapVolume::Spread() const {
  const vec3& scale = Object()->localScale;
  return Opening() * scale.x / std::max(scale.z, 0.01f);
}

bool LightMapVolume::Reaches(const vec3& hips) const {
  constexpr float size = 0.7f;
  const vec3 way = Direction(), to = hips - Object()->Position();
  const float depth = glm::dot(to, way), longer = Object()->localScale.z;
  return depth > nearLength_ * longer && depth < farLength_ * longer + size &&
         glm::distance(to, way * depth) < depth * Spread() + size;
}
Ref<LightMapVolume> LightMapVolume::Lighting(const vec3& hips) {
  for (LightMapVolume& lamp : All())
    if ((lamp.dispFlag & FloorMap) && lamp.volumeAlpha > 0 && vec3(lamp.modelColor) != vec3(0) && lamp.Reaches(hips))
      return &lamp;
  return nullptr;
}

// Only lamps behind the dancers throw their shadows to where they are seen.
void LightMapVolume::FindShadows(Camera& camera) {
  // The cones of the lamps in front cover a near picture, where they are hardly visible. Nobody misses them in the
  // small pictures that the floor and the screens of the stage show.
  constexpr float near = 9, small = 300;
  cone_->isVisible =
      isLit_ && camera.Size().y >= small && (Object()->Position().z < 0 || camera.Object()->Position().z > near);
  if (std::exchange(shaftIn_, Now.frame) == Now.frame || !Object()->IsActiveInHierarchy()) return;
  const bool hadShaft =
      std::exchange(hasShaft_, shaftDisplayFlag && Quality() > 2 && Object()->Position().z < 0 && volumeAlpha > 0.05f);
  Material &beam = cone_->OwnMaterial(), &spot = floor_->OwnMaterial();
  turn_ = (turn_ + 1) % kTurns;
  if (hasShaft_) {
    if (turn_ == 0 || !hadShaft) shaft_.Draw(*this);
    shaft_.ShowTo(beam);
    shaft_.ShowTo(spot);
  } else if (hadShaft) {
    shaft_.Forget(beam);
    shaft_.Forget(spot);
  }
}

void LightMapVolume::LateUpdate() {
  isLit_ = (dispFlag & Volume) && Quality() > 0 && volumeAlpha > 0.01f;
  if (isLit_) cone_->OwnMaterial().Set("_Color", volumeColor * volumeAlpha);
  LightFloor();
}

void LightMapVolume::LightFloor() {
  const vec3 position = Object()->Position(), direction = Direction();
  Color light = kClear;
  float distance = 0;
  vec3 hit(0);
  if ((dispFlag & FloorMap) && direction.y < -0.1f) {
    distance = position.y / -direction.y;
    hit = position + direction * distance;
    light = vec4(vec3(floorColor) * floorColor.a * kFloorLight, 0);
  }
  const float radius = distance * Spread() * circleRate;
  floor_->Show(hit, direction, {radius / std::max(-direction.y, 0.1f), radius}, light);
}
}  // namespace Live
