#include "game/stage/render/render_camera_back_screen.h"

#include "engine/rotation.h"

namespace Live {
REGISTER(RenderCameraBackScreen)

void RenderCameraBackScreen::Awake() {
  instance_ = this;
  camera_ = Object()->Get<Camera>();
  camera_->SetEnabled(false);
}

Ref<Texture> RenderCameraBackScreen::Watch() {
  isWatched_ = Quality() > 2 && filmed;
  if (isWatched_ && !picture_) {
    picture_ = Texture::Target(int(size_.x), int(size_.y), Pixels::Rgba8, 16, 2);
    camera_->target = picture_;
  }
  return isWatched_ ? Ref<Texture>(picture_) : nullptr;
}

void RenderCameraBackScreen::Stand(const vec3& place, const vec3& turn) {
  Object()->SetPosition(place);
  turn_ = turn;
}

// It stands where it is and turns to her.
void RenderCameraBackScreen::LateUpdate() {
  const bool isWatched = std::exchange(isWatched_, false);
  camera_->SetEnabled(isWatched);
  if (!isWatched) return;
  constexpr float toFace = 0.42f;  // metres above her hips
  const vec3 way = filmed->Position() + vec3(0, toFace, 0) - Object()->Position();
  Object()->SetRotation(LookAlong(way) * FromAngles(turn_));
}
}  // namespace Live
