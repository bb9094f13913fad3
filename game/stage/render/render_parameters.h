// The common values of the shaders of a stage, its dancers and the final picture. The direction of a song writes the
// members at any time; the next frame shows them.
//
//   RenderColorParameter::Instance()->StageColorNear = dusk;
//   if (const auto scene = RenderSceneParameter::Instance()) scene->dofFarKind = DofFarKind::Low;
#pragma once

#include <tuple>

#include "engine/frame.h"
#include "game/frame_order.h"
#include "game/framework/singleton.h"

namespace Live {
using namespace engine;

// The light on everything that stands on a stage.
class RenderColorParameter final : public VX::SingletonBehaviour<RenderColorParameter> {
  FIELDS_OF(RenderColorParameter, VX::SingletonBehaviour<RenderColorParameter>)

 public:
  static constexpr int frameOrder = 0, lateOrder = FrameOrder::renderParameters;
  float FadeRate = 1;                         // 1 is full light, lower values are darker, dancers too
  float SceneryRate = 1;                      // the same for the scenery behind the dancers
  Color StageColorNear{1}, StageColorFar{1};  // near the camera and far from it
  void UpdateParameter();                     // tells the shaders
  void ResetParameter();
  void LateUpdate() override { UpdateParameter(); }

 protected:
  void OnFinalize() override { ResetParameter(); }
};

enum class DofFarKind { Off, Low, High };
NAMES(DofFarKind, Off, Low, High)

// How the picture of the present scene is finished. It belongs to the scene's stage, so there may be none.
class RenderSceneParameter : public Component {
  FIELDS_OF(RenderSceneParameter, Component, diffusionFlag, diffusionRate, postCcContrast, postCcBrightness,
            postCcSepia, postCcMonochrome, postCcBlendColor)

 public:
  static Ref<RenderSceneParameter> Instance() { return instance_; }  // the one that woke up last

  bool diffusionFlag = false;  // a soft glow on everything bright
  float diffusionRate = 3;     // higher values leave it to the brightest parts
  float postCcContrast = 0, postCcBrightness = 0, postCcSepia = 0, postCcMonochrome = 0;
  Color postCcBlendColor = kClear, postCcFadeColor = kClear;
  DofFarKind dofFarKind = DofFarKind::Off;
  float dofFarEnd = 5;       // metres from the camera, where it begins to blur
  float screenBlurRate = 0;  // of the whole picture; 0 is sharp

  // Both need quality 2.
  static bool IsEnabledDofFar();
  static bool IsEnabledScreenBlur();
  mat4 ColorMatrix() const;  // all filters in one

  void Reset();  // glow and focus are as they were made
  void Awake() override;

 private:
  auto Changed() { return std::tie(diffusionFlag, diffusionRate, dofFarKind, dofFarEnd); }  // by songs
  static inline Ref<RenderSceneParameter> instance_;
  std::tuple<bool, float, DofFarKind, float> first_;
};

// Keeps a scene without events in one color.
class StageColorSetter : public Component {
  FIELDS_OF(StageColorSetter, Component, color)

 public:
  static constexpr int lateOrder = FrameOrder::renderParameters - 1;
  Color color{1};
  void LateUpdate() override;
};
}  // namespace Live
