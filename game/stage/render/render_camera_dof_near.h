// Films the dancers who stand out of focus before others, from quality 3 on. The camera of the stage leaves them out,
// and its finished picture gets them from here, blurred. With a lower quality they are sharp.
#pragma once

#include "engine/camera.h"
#include "game/frame_order.h"

namespace Live {
using namespace engine;

class RenderCameraDofNear : public Component {
  FIELDS_OF(RenderCameraDofNear, Component, seenFrom_)

 public:
  static constexpr int lateOrder = FrameOrder::extraCameras;
  static Ref<RenderCameraDofNear> Instance() { return instance_; }

  std::vector<Ref<GameObject>> hips;            // of these dancers, who are on the layer "3D_near"
  Ref<Texture> Picture() const;                 // none: nobody is out of focus
  float Distance() const { return distance_; }  // of the nearest of them; who is nearer hides them
  void Awake() override;
  void LateUpdate() override;

 private:
  static inline Ref<RenderCameraDofNear> instance_;
  Ref<Camera> seenFrom_;  // the camera of the stage
  Ref<Camera> camera_;
  Own<Texture> picture_;
  float distance_ = 0;
};
}  // namespace Live
