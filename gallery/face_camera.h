// Films the face of a dancer from nearby, into a picture if it has one.
#pragma once

#include "engine/camera.h"
#include "engine/image.h"
#include "game/frame_order.h"

namespace Gallery {
using namespace engine;

class FaceCamera : public Component {
  FIELDS_OF(FaceCamera, Component, camera_, picture_)

 public:
  static constexpr int lateOrder = FrameOrder::extraCameras;
  int position = 1;  // of the dancer
  void Awake() override;
  void LateUpdate() override;

 private:
  Ref<Camera> camera_;
  Ref<Image> picture_;
  Own<Texture> film_;
};
}  // namespace Gallery
