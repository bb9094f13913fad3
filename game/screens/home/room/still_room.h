// Only the characters move in the home room. So a slow machine draws the room once, as a picture behind them.
// This camera takes the picture.
#pragma once

#include "engine/camera.h"
#include "game/frame_order.h"
#include "game/stage/render/smooth_picture.h"

namespace Live {
using namespace engine;

class StillRoom : public Component {
  FIELDS_OF(StillRoom, Component, seenBy_)

 public:
  static constexpr int lateOrder = FrameOrder::extraCameras;
  static void Retake() { ++changes_; }  // the room has changed
  static Ref<Texture> Picture();        // that the camera draws into; none: it draws on the screen
  void Awake() override;
  void LateUpdate() override;

 private:
  struct Shot {
    int changes = 0;
    vec3 position{0}, direction{0};
    vec2 size{0};
    bool operator==(const Shot&) const = default;
  };
  static inline int changes_ = 0;
  Ref<Camera> seenBy_, camera_;
  Own<Texture> picture_;
  SmoothPicture smooth_;
  Shot wanted_, taken_;
};
}  // namespace Live
