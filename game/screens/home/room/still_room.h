// The camera of the home room without those in it. Its lens is wider than theirs and it stands closer, so the room
// looks spacious and yet nobody in it small. Only the characters move, so a slow machine draws the room once, as a
// picture.
#pragma once

#include "engine/camera.h"
#include "game/frame_order.h"
#include "game/stage/render/smooth_picture.h"

namespace Live {
using namespace engine;

class StillRoom : public Component {
  FIELDS_OF(StillRoom, Component, seenBy_, fieldOfView_, closer_)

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
  void FollowLens();
  static inline int changes_ = 0;
  Ref<Camera> seenBy_;      // shows the characters
  float fieldOfView_ = 40;  // vertical, in degrees, on a screen of 16 : 9
  float closer_ = 0;        // metres ahead of the other camera
  float lens_ = 0;          // field of view of the other one
  Ref<Camera> camera_;
  Own<Texture> picture_;
  SmoothPicture smooth_;
  Shot wanted_, taken_;
};
}  // namespace Live
