#include "game/stage/render/toon_parameter.h"

#include "engine/material.h"

namespace Live {
REGISTER(ToonParameter)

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
  all.Set("_gEyeHighLightColor", set.eyeHighLightColor);
  all.Set("_gEyeDirectionalColor", set.eyeDirectionalColor);
  all.Set("_gEyeAmbientColor", set.eyeAmbientColor);
}
}  // namespace Live
