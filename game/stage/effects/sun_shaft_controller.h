// A source of light, like a low sun, from which rays go through the picture. It stands at its object, whose scale is
// the radius. Disabled, it is off. The rays are drawn when the picture is finished, at quality 3.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class SunShaftController : public Component {
  FIELDS_OF(SunShaftController, Component)

 public:
  Color color{1};  // alpha and intensity multiply each other
  float intensity = 1;
  float backColorRate = 0.2f;                // how much of the picture behind colors the rays
  float scaleRate = 0.1f;                    // how far the rays reach
  static Ref<SunShaftController> Shining();  // the one to draw: enabled, with a color. None: there is none

  void OnEnable() override;
  void OnDisable() override;
};
}  // namespace Live
