// The light that the lamps above the stage throw on the steps and walls behind the dancers: a soft stripe of color
// below each of them. The shader "stage" shows it.
#pragma once

#include <array>

#include <glm/gtc/type_precision.hpp>

#include "game/frame_order.h"
#include "game/stage/effects/light_map_volume.h"

namespace Live {
class StageWash : public Component {
  FIELDS_OF(StageWash, Component)

 public:
  static constexpr int lateOrder = FrameOrder::stageEffects + 1;
  void Awake() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  static constexpr int kStripes = 16;  // from left to right
  Own<Texture> colors_;
  std::array<glm::u8vec4, kStripes> pixels_{};
};
}  // namespace Live
