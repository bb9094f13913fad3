#include "game/stage/render/render_parameters.h"

#include <glm/mat4x4.hpp>

#include "engine/camera.h"
#include "game/stage/render/color_correction.h"

namespace Live {
REGISTER(RenderColorParameter)
REGISTER(RenderSceneParameter)

void RenderColorParameter::UpdateParameter() {
  Material::Globals().Set("_TintNear", Color(vec3(StageColorNear) * FadeRate, StageColorNear.a));
  Material::Globals().Set("_TintFar", Color(vec3(StageColorFar) * FadeRate, StageColorFar.a));
}
void RenderColorParameter::ResetParameter() {
  FadeRate = 1;
  StageColorNear = StageColorFar = Color(1);
  UpdateParameter();
}

static bool IsWorthIt() { return Quality() > 1; }
bool RenderSceneParameter::IsEnabledDofFar() {
  return IsWorthIt() && instance_ && instance_->dofFarKind != DofFarKind::Off;
}
bool RenderSceneParameter::IsEnabledScreenBlur() { return IsWorthIt() && instance_ && instance_->screenBlurRate > 0; }

mat4 RenderSceneParameter::ColorMatrix() const {
  using namespace ColorCorrection;
  return Blend(postCcFadeColor) * Monochrome(postCcMonochrome) * Sepia(postCcSepia) * Blend(postCcBlendColor) *
         Brightness(postCcBrightness) * Contrast(postCcContrast);
}
}  // namespace Live
