// The drawing order of the cameras of all screens. A camera names its layer instead of a depth.
#pragma once

#include "engine/object.h"
#include "game/framework/words.h"

namespace VX {
enum class CameraDepth {
  UIBackGround = 999,
  UIDefault = 1000,
  SystemUI = 1020,
  SystemDebug = 1030,
  UIPopup = 1040,
  UIModal = 1050,
  InGameUI = 1060,
  OutGameTapEffect = 1070,
  InGameUIForOutGame = 1080,  // parts of a live that other screens show
};
NAMES(CameraDepth, UIBackGround, UIDefault, SystemUI, SystemDebug, UIPopup, UIModal, InGameUI, OutGameTapEffect,
      InGameUIForOutGame)

namespace CameraDepthManager {
int GetDepth(CameraDepth layer);
}

// Gives the camera on its object the depth of a layer.
class CameraDepthControl : public Component {
  FIELDS_OF(CameraDepthControl, Component, cameraDepth, minorDepth)

 public:
  CameraDepth cameraDepth = CameraDepth::UIDefault;
  int minorDepth = 0;  // drawing order within the layer, in hundredths

  void Initialize();  // Awake calls it; call it again after changing the values
  void Awake() override { Initialize(); }
};
}  // namespace VX
