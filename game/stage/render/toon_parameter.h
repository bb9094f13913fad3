// The light on characters, for all of them. The song's events change it during a live.
//
//   ToonParameter::Instance()->ColorSetData.directionalColor0 = evening;
//
// Colors are factors: white leaves a character as she is painted.
#pragma once

#include "engine/maths.h"
#include "game/frame_order.h"
#include "game/framework/singleton.h"

namespace Live {
using namespace engine;

class ToonParameter final : public VX::SingletonBehaviour<ToonParameter> {
  FIELDS_OF(ToonParameter, VX::SingletonBehaviour<ToonParameter>)

 public:
  static constexpr int frameOrder = 0, lateOrder = FrameOrder::renderParameters;
  struct ColorSet {
    vec3 lightVector{-0.44f, 0.42f, 0.794f};   // towards the light
    Color directionalColor0{1};                // of the surfaces in this light
    Color ambientColor0{1}, ambientColor1{1};  // of the shade: on clothes and hair, and on skin
    Color rimLightColor{0.12f, 0.12f, 0.13f, 1};
    Color eyeHighLightColor{1}, eyeDirectionalColor{1};
    Color eyeAmbientColor{0};                     // is added to the latter
    void SetLightVector(const GameObject& lamp);  // shines from where the lamp is, the way it looks
  };
  ColorSet ColorSetData;
  const ColorSet ColorSetDefault;
  void ResetColorSet() { ColorSetData = ColorSetDefault; }
  void UpdateParameter();  // tells the shaders
  void LateUpdate() override { UpdateParameter(); }

 protected:
  void OnFinalize() override {
    ResetColorSet();
    UpdateParameter();
  }
};
}  // namespace Live
