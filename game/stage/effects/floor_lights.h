// The light of all lamps on the floor of a stage, as a small picture that shows it from above. The shader "floor" adds
// it. Lamps overlap there at no cost: a floor fills half of many pictures, and each of its pixels is shaded once.
#pragma once

#include "engine/camera.h"

namespace Live {
using namespace engine;

class FloorLights : public Component {
  FIELDS_OF(FloorLights, Component)

 public:
  void Awake() override;

 private:
  void Draw(Camera&);
  Own<Texture> picture_;
  int64_t drawnIn_ = -1;  // a frame
  bool isDark_ = false;
};
}  // namespace Live
