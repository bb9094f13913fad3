#include "game/stage/effects/stage_wash.h"

#include <cmath>

#include <glm/common.hpp>

namespace Live {
REGISTER(StageWash)

static const Id kPicture("_gWashTex");
static constexpr float kHalfWidth = 6;  // metres; the shader has the same number

void StageWash::Awake() {
  colors_ = Texture::Make(kStripes, 1, Pixels::Rgba8, std::as_bytes(std::span(pixels_)));
  Material::Globals().Set(kPicture, colors_);
}
void StageWash::OnDestroy() { Material::Globals().Set(kPicture, Ref<Texture>()); }

void StageWash::LateUpdate() {
  for (int i = 0; i < kStripes; ++i) {
    const float x = (float(i) + 0.5f) / kStripes * 2 * kHalfWidth - kHalfWidth;
    vec3 sum(0);
    constexpr float spread = 1.9f;  // the lamps hang closer together than their stripes lie
    for (const LightMapVolume& lamp : LightMapVolume::All()) {
      const vec3 place = lamp.Object()->Position();
      const float aside = place.x * spread - x;
      if (place.z < 0 && std::abs(place.x) < kHalfWidth - 2)
        sum += vec3(lamp.volumeColor) * lamp.volumeAlpha * std::exp(-aside * aside);
    }
    sum = glm::min(glm::max(vec3(0), sum * 0.8f), vec3(1));
    pixels_[size_t(i)] = glm::u8vec4(sum * 255.0f, 255);
  }
  colors_->Write(std::as_bytes(std::span(pixels_)));
}
}  // namespace Live
