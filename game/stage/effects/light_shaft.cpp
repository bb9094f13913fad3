#include "game/stage/effects/light_shaft.h"

#include <glm/matrix.hpp>

#include "engine/cached_places.h"
#include "engine/camera.h"
#include "engine/rotation.h"
#include "game/characters/body/character_shadow_unit.h"
#include "game/stage/effects/light_map_volume.h"

namespace Live {
static const Id kPicture("_ShaftTex"), kMatrix("_ShaftMatrix");

void LightShaft::Draw(const LightMapVolume& lamp) {
  constexpr int size = 256;
  bool isFirst = !distances_;
  if (isFirst) {
    distances_ = Texture::Target(size, size, Pixels::R16F, 16);
    figure_ = Material::Make("figure-distance");
  }
  const float narrow = 0.5f / lamp.Opening(), length = lamp.Length();
  const mat4 lens(vec4(narrow, 0, 0, 0), vec4(0, narrow, 0, 0), vec4(0.5f, 0.5f, 1 / length, 1), vec4(0, 0, 0, 0));
  toLamp_ = lens * glm::inverse(lamp.Object()->ToWorld());
  figure_->Set(kMatrix, toLamp_);
  SetTarget(distances_, Camera::DepthAndColor, kWhite);
  const CachedPlaces cached;
  for (CharacterShadowUnit& unit : CharacterShadowUnit::All()) {
    if (!unit.IsShown()) continue;
    const vec3 hips = (unit.Foot(false) + unit.Foot(true)) * 0.5f + vec3(0, 0.8f, 0);
    // One in the first picture prepares the shader.
    if (!lamp.Reaches(hips) && !isFirst) continue;
    isFirst = false;
    unit.Draw(*figure_);
  }
}

void LightShaft::ShowTo(Material& material) const {
  material.Set(kPicture, distances_);
  material.Set(kMatrix, toLamp_);
}
void LightShaft::Forget(Material& material) const { material.Set(kPicture, Ref<Texture>()); }
}  // namespace Live
