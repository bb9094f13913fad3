#include "game/stage/render/toon_parameter.h"

namespace Live {
REGISTER(ToonParameter)

// Shaders read a ramp faster than they could follow a curve. Each curve is a row.
static Own<Texture> Bake(int width, std::initializer_list<std::vector<vec2>> curves) {
  std::vector<uint8_t> pixels;
  for (const std::vector<vec2>& points : curves) {
    Curve curve;
    for (const vec2 point : points) curve.keys.push_back({point.x, point.y, 0, 0});
    for (int i = 0; i < width; ++i)
      pixels.push_back(uint8_t(Clamp01(curve.At(float(i) / float(width - 1))) * 255 + 0.5f));
  }
  return Texture::Make(width, int(curves.size()), Pixels::R8, std::as_bytes(std::span(pixels)));
}

void ToonParameter::OnInitialize() {
  toonTexture_ = Bake(128, {shadeCurve_, skinCurve_});
  hairTexture_ = Bake(64, {hairHighLightCurve_});
  Material::Globals().Set("_gToonTexture", toonTexture_);
  Material::Globals().Set("_gHairTexture", hairTexture_);
}

void ToonParameter::ColorSet::SetLightVector(const GameObject& lamp) {
  lightVector = -Normal(lamp.VectorToWorld({0, 0, 1}));
}

void ToonParameter::UpdateParameter() {
  Material& all = Material::Globals();
  const ColorSet& set = ColorSetData;
  all.Set("_ToLight", vec4(Normal(set.lightVector), 0));
  all.Set("_gToonDirectionalColor0", set.directionalColor0);
  all.Set("_gToonAmbientColor0", set.ambientColor0);
  all.Set("_gToonAmbientColor1", set.ambientColor1);
  all.Set("_Rim", set.rimLightColor);
  all.Set("_gRimLightPower", set.rimLightPower);
  all.Set("_gEyeHighLightColor", set.eyeHighLightColor);
  all.Set("_gEyeDirectionalColor", set.eyeDirectionalColor);
  all.Set("_gEyeAmbientColor", set.eyeAmbientColor);
}
}  // namespace Live
