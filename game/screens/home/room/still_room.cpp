#include "game/screens/home/room/still_room.h"

#include "engine/world.h"
#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(StillRoom)

Ref<Texture> StillRoom::Picture() {
  const Ref<StillRoom> room = World::Find<StillRoom>();
  return room ? room->camera_->target : nullptr;
}

void StillRoom::Awake() {
  RenderUtil::FitQuality(1);
  camera_ = Object()->Get<Camera>();
  smooth_.Attach(camera_, seenBy_);
  seenBy_->layers = Layers(~Layers({"Room"}).bits);
  camera_->Drawn.Add(this, [this](Camera&) { taken_ = wanted_; });
  seenBy_->Drawing.Add(this, [this](Camera& camera) {
    if (camera.clear == Camera::Depth) DrawFullScreen(picture_, nullptr);
  });
}

void StillRoom::LateUpdate() {
  const bool isStill = Quality() < 2;
  RenderUtil::CopyCamera(*camera_, *seenBy_);
  smooth_.Update();
  seenBy_->clear = isStill ? Camera::Depth : Camera::Nothing;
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
