// Cameras for developers: they film one dancer, or the stage from above, whatever the song's camera does.
//
//   FocusEachCharacterCamera::focusPoint = FocusPoint::Facial;
//   FocusEachCharacterCamera::isDebug = true;
#pragma once

#include "engine/camera.h"
#include "game/frame_order.h"

namespace Live {
using namespace engine;

enum class FocusPoint { WholeBody, UpperBody, Facial };
NAMES(FocusPoint, WholeBody, UpperBody, Facial)

// Belongs to the song's camera, which gets its place back when `isDebug` is false again.
class FocusEachCharacterCamera : public Component {
  FIELDS_OF(FocusEachCharacterCamera, Component)

 public:
  static constexpr int lateOrder = FrameOrder::songCamera + 1;
  static constexpr int overview = 5;  // in place of a dancer: all of them from a fixed point
  static inline bool isDebug = false;
  static inline int targetCharacterIndex = 0;     // by slots, from 0
  static inline bool isFixedPointCamera = false;  // stays before the stage, rather than before her face
  static inline bool fixedXAxis = false;          // keeps its height, and follows slowly
  static inline FocusPoint focusPoint = FocusPoint::WholeBody;
  static inline vec3 fixedPoint{0, 1, 5.5f}, fixedRotate{0, 180, 0};
  static constexpr float usualFieldOfView = 23.91f;
  static inline float fieldOfView = usualFieldOfView;
  void LateUpdate() override;
};

struct BirdsEyeViewCamera {
  static void StartBirdsEye();
  static void QuitBirdsEye();
};

// Holds its object where it was when this component was enabled, whatever moves it.
class LatchRotation : public Component {
  FIELDS_OF(LatchRotation, Component)

 public:
  static constexpr int lateOrder = FrameOrder::songCamera - 1;
  void OnEnable() override;
  void LateUpdate() override;

 private:
  vec3 position_{0}, scale_{1};
  quat rotation_{};
};

// Writes into the log where its object is.
class CameraDebugLog : public Component {
  FIELDS_OF(CameraDebugLog, Component)

 public:
  void Update() override;
};
}  // namespace Live
