// Draws the reflection in a polished floor, before anything else is drawn. The shader of the floor reads the picture as
// "_gReflectionTexture" at 1 - x, and "_gReflection" says whether there is one.
//
//   RenderCameraReflection::SetPlane({0, 1, 0}, floor->Position(), renderer->WorldBounds());
//   RenderCameraReflection::SetFlag(true);
#pragma once

#include "engine/camera.h"
#include "game/frame_order.h"

namespace Live {
using namespace engine;

class RenderCameraReflection : public Component {
  FIELDS_OF(RenderCameraReflection, Component, seenFrom_)

 public:
  static constexpr int lateOrder = FrameOrder::extraCameras;
  static Ref<RenderCameraReflection> Instance() { return instance_; }
  // Both do nothing when there is no such camera. Only what is seen in these bounds of the floor is drawn.
  static void SetPlane(const vec3& inNormal, const vec3& inPoint, const Bounds& floor);
  static void SetFlag(bool isWanted);
  static bool Flag();  // whether the floor is a mirror at present
  // Other cameras see the floor from elsewhere, where this picture would be wrong.
  static bool IsFor(const Camera& camera);

  void Awake() override;
  void LateUpdate() override;

 private:
  static inline Ref<RenderCameraReflection> instance_;
  Ref<Camera> seenFrom_;  // the camera of the stage
  Ref<Camera> camera_;
  Own<Texture> picture_;
  vec3 normal_{0, 1, 0}, point_{0};
  Bounds floor_;
  mat4 lens_{1};
  bool isWanted_ = false, isMirror_ = false;
};
}  // namespace Live
