// A camera of its own for the screens of the stage: it films the dancer in the middle from nearby, from quality 3 on,
// while a screen shows her. With quality 2 the screens have the picture of the song's camera instead.
#pragma once

#include "engine/camera.h"
#include "game/frame_order.h"

namespace Live {
using namespace engine;

class RenderCameraBackScreen : public Component {
  FIELDS_OF(RenderCameraBackScreen, Component, size_)

 public:
  static constexpr int lateOrder = FrameOrder::extraCameras;
  static Ref<RenderCameraBackScreen> Instance() { return instance_; }
  Ref<GameObject> filmed;                           // the dancer whom it films
  Ref<Texture> Watch(Ref<Renderer> screen);         // asks for its picture in this frame; none: there is none
  void Stand(const vec3& place, const vec3& turn);  // turn: degrees away from her
  void Begin() { Stand(first_, vec3(0)); }          // a song: where the document has it
  void Awake() override;
  void LateUpdate() override;

 private:
  static inline Ref<RenderCameraBackScreen> instance_;
  vec2 size_{320, 180};
  Ref<Camera> camera_;
  Own<Texture> picture_;
  vec3 first_{0}, turn_{0};
  std::vector<Ref<Renderer>> asking_, screens_;  // in this frame before and after the camera has moved
};
}  // namespace Live
