#include "game/screens/home/room/still_room.h"

#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(StillRoom)

void StillRoom::Awake() {
  camera_ = Object()->Get<Camera>();
  camera_->SetEnabled(false);
  seenBy_->Drawing.Add(this, [this](Camera& camera) {
    if (camera.clear == Camera::Depth) DrawFullScreen(picture_, nullptr);
  });
}

void StillRoom::LateUpdate() {
  const bool isStill = Quality() < 2;
  const GameObject& eye = *seenBy_->Object();
  const Shot now{changes_, eye.Position(), eye.VectorToWorld({0, 0, 1}), ScreenSize()};
  const bool isNew = isStill && !(now == taken_);
  camera_->SetEnabled(isNew);
  seenBy_->clear = isStill ? Camera::Depth : Camera::DepthAndColor;
  seenBy_->layers = isStill ? Layers(~Layers({"Room"}).bits) : Layers();
  if (!isNew) return;
  if (!picture_ || taken_.size != now.size) {
    picture_ = Texture::Target(int(now.size.x), int(now.size.y));
    camera_->target = picture_;
  }
  RenderUtil::CopyCamera(*camera_, *seenBy_);
  taken_ = now;
}
}  // namespace Live
