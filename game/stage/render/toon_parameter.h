// The light on characters, for all of them. The song's events change it during a live.
//
//   ToonParameter::Instance()->ColorSetData.directionalColor0 = evening;
//
// Colors are factors: white leaves a character as she is painted.
#pragma once

#include "engine/material.h"
#include "game/frame_order.h"
#include "game/framework/singleton.h"

namespace Live {
using namespace engine;

class ToonParameter final : public VX::SingletonBehaviour<ToonParameter> {
  FIELDS_OF(ToonParameter, VX::SingletonBehaviour<ToonParameter>, shadeCurve_, skinCurve_, hairHighLightCurve_)

 public:
  static constexpr int frameOrder = 0, lateOrder = FrameOrder::renderParameters;
  struct ColorSet {
    vec3 lightVector{-0.44f, 0.42f, 0.794f};   // towards the light
    Color directionalColor0{1};                // of the surfaces in this light
    Color ambientColor0{1}, ambientColor1{1};  // of the shade: on clothes and hair, and on skin
    Color rimLightColor{0.12f, 0.12f, 0.13f, 1};
    float rimLightPower = 3;  // higher values keep the shine at the very edge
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
  std::string PrefabPath() const override { return "singleton/toon_parameter"; }
  void OnInitialize() override;
  void OnFinalize() override {
    ResetColorSet();
    UpdateParameter();
  }

 private:
  // Ramps, as points between which the curve is smooth. From the side without light to the one that faces it: how lit
  // clothes and hair are, and skin. And from below a head to its top: the shine in its hair.
  std::vector<vec2> shadeCurve_, skinCurve_, hairHighLightCurve_;
  Own<Texture> toonTexture_, hairTexture_;
};
}  // namespace Live
