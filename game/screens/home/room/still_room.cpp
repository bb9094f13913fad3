#include "game/screens/home/room/still_room.h"

#include <algorithm>
#include <cmath>

#include <glm/trigonometric.hpp>

#include "engine/world.h"
#include "game/stage/camera_fov.h"
#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(StillRoom)

Ref<Texture> StillRoom::Picture() {
  const Ref<StillRoom> room = World::Find<StillRoom>();
  return room ? room->camera_->target : nullptr;
}

void StillRoom::Awake() {
  RenderUtil::FitQualityOfPage();
  camera_ = Object()->Get<Camera>();
  smooth_.Attach(camera_, seenBy_);
  lens_ = seenBy_->fieldOfView;
  seenBy_->layers = Layers(~Layers({"Room"}).bits);
  camera_->Drawn.Add(this, [this](Camera&) { taken_ = wanted_; });
  seenBy_->Drawing.Add(this, [this](Camera&) {
    if (Quality() < 2) DrawFullScreen(picture_, nullptr);
  });
}

// Both cameras have their eye level at the same height of the picture. So feet meet the floor, wherever somebody
// stands.
void StillRoom::FollowLens() {
  const auto slope = [](float degrees) { return std::tan(glm::radians(degrees)); };
  const auto fit = [](float degrees) { return std::max(degrees, CameraFov::FitToScreen(degrees, ScreenSize())); };
  seenBy_->fieldOfView = fit(lens_);
  RenderUtil::CopyCamera(*camera_, *seenBy_);
  camera_->fieldOfView = fit(fieldOfView_);
  vec3 angles = seenBy_->Object()->LocalAngles();
  Object()->SetPosition(seenBy_->Object()->Position() +
                        glm::quat(glm::radians(vec3(0, angles.y, 0))) * vec3(0, 0, closer_));
  angles.x =
      glm::degrees(std::atan(slope(angles.x) * slope(camera_->fieldOfView / 2) / slope(seenBy_->fieldOfView / 2)));
  Object()->SetLocalAngles(angles);
}

void StillRoom::LateUpdate() {
  const bool isStill = Quality() < 2;
  FollowLens();
  smooth_.Update();
  seenBy_->clear = Camera::Depth;
  const GameObject& eye = *Object();
  wanted_ = {isStill ? changes_ : -1, eye.Position(), eye.VectorToWorld({0, 0, 1}), ScreenSize()};
  camera_->SetEnabled(!isStill || !(wanted_ == taken_));
  if (!isStill) return;
  const vec2 size = wanted_.size;
  if (!picture_ || vec2(picture_->Width(), picture_->Height()) != size)
    picture_ = Texture::Target(int(size.x), int(size.y), Pixels::Rgba8, 24, 4);
  camera_->target = picture_;
}
}  // namespace Live
