#include "game/stage/effects/character_shadow_manager.h"

#include <algorithm>

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>
#include <glm/trigonometric.hpp>

#include "engine/rotation.h"
#include "game/stage/render/render_camera_reflection.h"

namespace Live {
REGISTER(CharacterShadowManager)

bool CharacterShadowManager::HasFigures() const {
  return quality == QualityKind::Auto ? Quality() > 1 : quality == QualityKind::High;
}

void CharacterShadowManager::Awake() {
  MeshRenderer::Awake();
  footShadowNumber = Clamp(footShadowNumber, 1, 16);
  shadowNumber = Clamp(shadowNumber, 1, 16);
  none_ = MakeMesh();
  none_->bounds = {vec3(0), vec3(100, 1, 100)};
  mesh = none_;
  materials = {BuiltIn<Material>("stages/foot-shadow")};
  OwnMaterial().Set("_Size", vec4(width, length, floorHeight, std::max(fadeScale, 1.0f)));
  OwnMaterial().Set("_Strength", strength);
  figure_ = Material::Make("figure-shadow");
  Drawing.Add(this, &CharacterShadowManager::DrawFigures);
}

// A vertex has its corner beside and along the shadow, the number of its foot, and the direction of the shadow.
Own<Mesh> CharacterShadowManager::MakeMesh() const {
  Own<Mesh> feet(new Mesh);
  for (const int foot : {0, 1})
    for (int i = 0; i < footShadowNumber; ++i) {
      const float angle = glm::radians(footAngleOffset + 360 * float(i) / float(footShadowNumber));
      const auto first = uint32_t(feet->positions.size());
      for (const vec2 corner : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)}) {
        feet->positions.emplace_back(corner, 0);
        feet->uv[0].emplace_back(float(foot), angle, 0, 0);
      }
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) feet->triangles[0].push_back(first + corner);
    }
  feet->Changed();
  return feet;
}

void CharacterShadowManager::LateUpdate() {
  isMirrored_ = RenderCameraReflection::Flag();
  isVisible = false;
  size_t count = 0;
  for (const CharacterShadowUnit& unit : CharacterShadowUnit::All()) {
    if (!unit.IsShown()) continue;
    isVisible |= HasFigures() && (!isMirrored_ || !isPrepared_);
    if (HasFigures() || isMirrored_) continue;
    if (count == shadows_.size()) {
      Shadow& shadow = shadows_.emplace_back(MakeMesh());
      const Ref<GameObject> object = GameObject::Make("Shadow", Object());
      object->layer = Object()->layer;
      shadow.renderer = object->Add<MeshRenderer>();
      shadow.renderer->mesh = shadow.mesh;
      shadow.renderer->materials = {&OwnMaterial()};
    }
    ShowFeet(shadows_[count++], unit);
  }
  for (size_t i = 0; i < shadows_.size(); ++i) shadows_[i].renderer->isVisible = i < count;
}

void CharacterShadowManager::ShowFeet(Shadow& shadow, const CharacterShadowUnit& unit) const {
  vec4 feet[2];
  for (const bool isRight : {false, true}) {
    const vec3 place = unit.Foot(isRight);
    const float height = Clamp01((place.y - unit.AnkleHeight()) / std::max(fadeHeight, 0.01f));
    feet[isRight] = {place.x, place.z, height, 1};
  }
  // Somebody who only sways keeps her shadow, so that the floor need not be drawn again.
  constexpr float still = 0.015f;
  const auto isSame = [](const vec4& a, const vec4& b) { return glm::distance(a, b) < still; };
  if (std::ranges::equal(feet, shadow.feet, isSame)) return;
  std::ranges::copy(feet, shadow.feet);
  vec3 low(1e9f, floorHeight, 1e9f), high(-1e9f, floorHeight, -1e9f);
  for (const vec4& foot : feet) {
    const float reach = (0.6f * width + length + 0.3f * foot.z) * Lerp(1.0f, std::max(fadeScale, 1.0f), foot.z);
    low = glm::min(low, vec3(foot.x - reach, floorHeight, foot.y - reach));
    high = glm::max(high, vec3(foot.x + reach, floorHeight, foot.y + reach));
  }
  shadow.mesh->bounds = {(low + high) * 0.5f, high - low};
  Material& material = shadow.renderer->OwnMaterial();
  material.Set("_LeftFoot", feet[0]);
  material.Set("_RightFoot", feet[1]);
}

// Triangles of a figure lie on each other. The shader gives all of them the same depth, so that each place is darkened
// once by each lamp.
void CharacterShadowManager::DrawFigures(Camera& camera) {
  constexpr float small = 300;  // rows of the pictures on the stage's screens
  if (!HasFigures() || camera.Size().y < small) return;
  isPrepared_ = true;  // also on a mirror the shader is used once, for another stage may follow in the song
  figure_->Set("_Strength", strength);
  const mat4 toPlane = glm::transpose(glm::inverse(camera.Projection() * camera.View()));
  for (int i = 0; i < shadowNumber; ++i) {
    const float height = floorHeight + 0.0006f * float(i);
    const vec3 way =
        FromAngles({90 - lightAngle, angleOffset + 360 * float(i) / float(shadowNumber), 0}) * vec3(0, 0, 1);
    const vec4 plane = toPlane * vec4(0, 1, 0, -height);
    if (plane.z == 0 || way.y > -0.1f) continue;
    figure_->Set("_LightVector", vec4(way / -way.y, height));
    constexpr vec4 unseen(0, 0, 1, 0);  // behind everything
    figure_->Set("_PlaneDepth", isMirrored_ ? unseen : vec4(plane.x, plane.y, plane.w, 0) / -plane.z);
    for (CharacterShadowUnit& unit : CharacterShadowUnit::All()) {
      if (!unit.IsShown()) continue;
      unit.Draw(*figure_);
      if (isMirrored_) return;  // one is enough for the shader
    }
  }
}
}  // namespace Live
