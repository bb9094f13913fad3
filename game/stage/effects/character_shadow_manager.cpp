#include "game/stage/effects/character_shadow_manager.h"

#include <algorithm>

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/packing.hpp>
#include <glm/matrix.hpp>

#include "engine/rotation.h"
#include "game/stage/render/render_camera_reflection.h"

namespace Live {
REGISTER(CharacterShadowManager)

static constexpr int kMostFeet = 16;
static constexpr Bounds kEverywhere{vec3(0), vec3(100, 1, 100)};

bool CharacterShadowManager::HasFigures() const {
  return quality == QualityKind::Auto ? Quality() > 1 : quality == QualityKind::High;
}

// A vertex has its corner beside and along the shadow, the number of its foot, and the direction of the shadow.
void CharacterShadowManager::Awake() {
  MeshRenderer::Awake();
  feet_ = Own(new Mesh);
  footShadowNumber = Clamp(footShadowNumber, 1, 16);
  shadowNumber = Clamp(shadowNumber, 1, 16);
  for (int foot = 0; foot < kMostFeet; ++foot)
    for (int i = 0; i < footShadowNumber; ++i) {
      const float angle = (0.125f + float(i) / float(footShadowNumber)) * 6.2831853f;
      const auto first = uint32_t(feet_->positions.size());
      for (const vec2 corner : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)}) {
        feet_->positions.emplace_back(corner, 0);
        feet_->uv[0].emplace_back(float(foot), angle, 0, 0);
      }
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) feet_->triangles[0].push_back(first + corner);
    }
  feet_->Changed();
  feet_->bounds = kEverywhere;
  mesh = feet_;
  materials = {BuiltIn<Material>("stages/foot-shadow")};
  pixels_.resize(kMostFeet);
  info_ = Texture::Make(kMostFeet, 1, Pixels::Rgba16F, std::as_bytes(std::span(pixels_)));
  info_->isSmooth = false;
  Material& material = OwnMaterial();
  material.Set("_InfoTex", info_);
  material.Set("_Size", vec4(width, length, floorHeight, std::max(fadeScale, 1.0f)));
  material.Set("_Strength", strength);
  figure_ = Material::Make("figure-shadow");
  Drawing.Add(this, &CharacterShadowManager::DrawFigures);
}

void CharacterShadowManager::LateUpdate() {
  bool isAnyShown = false;
  for (const CharacterShadowUnit& unit : CharacterShadowUnit::All()) isAnyShown |= unit.IsShown();
  isMirrored_ = RenderCameraReflection::Flag();
  isVisible = isAnyShown && (!isMirrored_ || (HasFigures() && !isPrepared_));
  if (!isVisible) return;
  static std::vector<vec4> feet;
  feet.clear();
  for (const CharacterShadowUnit& unit : CharacterShadowUnit::All()) {
    if (HasFigures() || !unit.IsShown() || feet.size() + 2 > kMostFeet) continue;
    for (const bool isRight : {false, true}) {
      const vec3 place = unit.Foot(isRight);
      const float height = Clamp01((place.y - unit.AnkleHeight()) / std::max(fadeHeight, 0.01f));
      feet.emplace_back(place.x, place.z, height, 1);
    }
  }
  // Somebody who only sways keeps her shadow, so that the floor need not be drawn again.
  constexpr float still = 0.015f;
  const auto isSame = [](const vec4& a, const vec4& b) { return glm::distance(a, b) < still; };
  if (std::ranges::equal(feet, feetShown_, isSame)) return;
  feetShown_ = feet;
  vec3 low(1e9f, floorHeight, 1e9f), high(-1e9f, floorHeight, -1e9f);
  for (const vec4& foot : feet) {
    const float reach = (0.6f * width + length + 0.3f * foot.z) * Lerp(1.0f, std::max(fadeScale, 1.0f), foot.z);
    low = glm::min(low, vec3(foot.x - reach, floorHeight, foot.y - reach));
    high = glm::max(high, vec3(foot.x + reach, floorHeight, foot.y + reach));
  }
  feet_->bounds = feet.empty() ? kEverywhere : Bounds{(low + high) * 0.5f, high - low};
  std::ranges::fill(pixels_, 0);
  std::ranges::transform(feet, pixels_.begin(), [](const vec4& foot) { return glm::packHalf4x16(foot); });
  info_->Write(std::as_bytes(std::span(pixels_)));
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
    const vec3 way = FromAngles({90 - lightAngle, 45 + 360 * float(i) / float(shadowNumber), 0}) * vec3(0, 0, 1);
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
