/*
 * Enables a second camera only when a screen has asked for its picture since the last late update.
 * Watch collects the requests and makes the texture for the first one. LateUpdate takes them over
 * and aims the camera, and the Culling callback decides once more by what the song's camera sees.
 */
#include "game/stage/render/render_camera_back_screen.h"

#include <algorithm>

#include "engine/rotation.h"
#include "game/stage/render/render_camera_fix3d.h"

namespace Live {
REGISTER(RenderCameraBackScreen)

void RenderCameraBackScreen::Awake() {
  instance_ = this;
  first_ = Object()->Position();
  camera_ = Object()->Get<Camera>();
  camera_->SetEnabled(false);
  // When the song's camera shows no screen, nobody misses the picture.
  camera_->Culling.Add(this, [this](Camera&) {
    const auto isSeen = [](const Ref<Renderer>& screen) {
      return screen && RenderCameraFix3D::Sees(screen->WorldBounds());
    };
    camera_->SetEnabled(std::ranges::any_of(screens_, isSeen));
  });
}

Ref<Texture> RenderCameraBackScreen::Watch(Ref<Renderer> screen) {
  // A refused request is not noted, so it does not enable the camera.
  if (Quality() < 3 || !filmed) return nullptr;
  asking_.push_back(screen);
  if (!picture_) {
    picture_ = Texture::Target(int(size_.x), int(size_.y), Pixels::Rgba8, 16, 2);
    camera_->target = picture_;
  }
  return picture_;
}

void RenderCameraBackScreen::Stand(const vec3& place, const vec3& turn) {
  Object()->SetPosition(place);
  turn_ = turn;
}

// It stands where it is and turns to her.
void RenderCameraBackScreen::LateUpdate() {
  // Requests count for one late update, so a screen has to ask again in every frame.
  screens_.swap(asking_);
  asking_.clear();
  camera_->SetEnabled(!screens_.empty() && filmed);
  if (!camera_->IsEnabled()) return;
  constexpr float toFace = 0.42f;  // metres above her hips
  const vec3 way = filmed->Position() + vec3(0, toFace, 0) - Object()->Position();
  Object()->SetRotation(LookAlong(way) * FromAngles(turn_));
}
}  // namespace Live
