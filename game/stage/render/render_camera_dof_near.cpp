/*
 * Decides in each late update whether the near dancers get a picture of their own, and keeps the
 * layers of both cameras, the texture and the distance in step with that. Picture gives none while
 * this camera is off.
 */
#include "game/stage/render/render_camera_dof_near.h"

#include <algorithm>

#include "game/stage/render/render_util.h"

namespace Live {
REGISTER(RenderCameraDofNear)

void RenderCameraDofNear::Awake() {
  instance_ = this;
  camera_ = Object()->Get<Camera>();
  camera_->SetEnabled(false);
}

Ref<Texture> RenderCameraDofNear::Picture() const {
  return camera_->IsEnabled() ? Ref<Texture>(picture_) : Ref<Texture>();
}

void RenderCameraDofNear::LateUpdate() {
  const bool draws = Quality() > 2 && !hips.empty() && seenFrom_->target;
  camera_->SetEnabled(draws);
  const uint32_t its = camera_->layers.bits;
  // The stage's camera gives up these layers while this one draws, and gets them back afterwards,
  // or the dancers would be missing.
  seenFrom_->layers.bits = draws ? seenFrom_->layers.bits & ~its : seenFrom_->layers.bits | its;
  if (!draws) return;

  constexpr int reduction = 2, samples = 4;
  const int width = seenFrom_->target->Width() / reduction, height = seenFrom_->target->Height() / reduction;
  if (!RenderUtil::HasSize(picture_, width, height)) {
    picture_ = Texture::Target(width, height, Pixels::Rgba8, 16, samples);
    camera_->target = picture_;
  }
  RenderUtil::CopyCamera(*camera_, *seenFrom_);
  constexpr float arm = 0.5f;
  const mat4 view = camera_->View();
  distance_ = camera_->far;
  // The view looks along -z, so hips at z = -3 give 3 - 0.5 = 2.5.
  for (const Ref<GameObject>& one : hips)
    if (one) distance_ = std::min(distance_, -(view * vec4(one->Position(), 1)).z - arm);
  distance_ = std::max(distance_, camera_->near);
}
}  // namespace Live
