#include "game/stage/render/render_parameters.h"

#include <glm/mat4x4.hpp>

#include "engine/camera.h"
#include "game/stage/render/color_correction.h"

namespace Live {
REGISTER(RenderColorParameter)
REGISTER(RenderSceneParameter)
REGISTER(StageColorSetter)

void RenderColorParameter::UpdateParameter() {
  const float scenery = FadeRate * SceneryRate;
  Material::Globals().Set("_FadeRate", FadeRate);
  Material::Globals().Set("_TintNear", Color(vec3(StageColorNear) * scenery, StageColorNear.a));
  Material::Globals().Set("_TintFar", Color(vec3(StageColorFar) * scenery, StageColorFar.a));
}
void RenderColorParameter::ResetParameter() {
  FadeRate = SceneryRate = 1;
  StageColorNear = StageColorFar = Color(1);
  UpdateParameter();
}

void StageColorSetter::LateUpdate() {
  RenderColorParameter& light = *RenderColorParameter::Instance();
  light.StageColorNear = light.StageColorFar = color;
}

static bool IsWorthIt() { return Quality() > 1; }
void RenderSceneParameter::Awake() {
  instance_ = this;
  first_ = Changed();
}
void RenderSceneParameter::Reset() { Changed() = first_; }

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
