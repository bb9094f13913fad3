/*
 * Adds up the light of the lamps in 16 stripes across the stage, in every frame, and writes them
 * to a texture that all materials can read.
 */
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
  std::array<vec3, kStripes> sums{};
  for (const LightMapVolume& lamp : LightMapVolume::All()) {
    if (lamp.volumeAlpha <= 0) continue;
    const vec3 place = lamp.Object()->Position();
    // Only lamps behind the zero line and less than 4 m from the middle count.
    if (place.z >= 0 || std::abs(place.x) >= kHalfWidth - 2) continue;
    for (int i = 0; i < kStripes; ++i) {
      constexpr float spread = 1.9f;  // the lamps hang closer together than their stripes lie
      // The middle of the stripe in metres: -5.625 for the first. A lamp at 2 is brightest at 3.8.
      const float x = (float(i) + 0.5f) / kStripes * 2 * kHalfWidth - kHalfWidth, aside = place.x * spread - x;
      sums[size_t(i)] += vec3(lamp.volumeColor) * lamp.volumeAlpha * std::exp(-aside * aside);
    }
  }
  for (size_t i = 0; i < sums.size(); ++i)
    pixels_[i] = glm::u8vec4(glm::min(glm::max(vec3(0), sums[i] * 0.8f), vec3(1)) * 255.0f, 255);
  colors_->Write(std::as_bytes(std::span(pixels_)));
}
}  // namespace Live
