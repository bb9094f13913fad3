#include "game/characters/body/look_at.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>

#include "engine/frame.h"
#include "engine/rotation.h"

namespace Live {
REGISTER(LookAt)

void LookAt::Attach(const GameObject& body, Ref<EyeController> eyes) {
  eyes_ = eyes;
  neck_ = body.GetBelow("Neck");
  head_ = body.GetBelow("Head");
}

void LookAt::Follow(Ref<GameObject> target, const vec3& point, float endWeight, float duration) {
  if (endWeight > 0) {
    target_ = target;
    point_ = point;
  }
  endWeight_ = endWeight;
  seconds_ = std::max(duration, 0.01f);
}
std::optional<vec3> LookAt::Target() const {
  if (target_) return target_->PointToWorld(point_);
  return isOn && eyes_ ? eyes_->GazePoint() : std::nullopt;
}

void LookAt::LateUpdate() {
  constexpr float neckShare = 0.4f;
  // While she dances, a glance is enough, and her face stays in the picture.
  const float farthest = glm::radians(target_ ? 32.0f : 55.0f);
  const std::optional<vec3> target = Target();
  const float wish = target ? endWeight_ : 0, step = Now.delta / seconds_;
  weight_ = weight_ < wish ? std::min(weight_ + step, wish) : std::max(weight_ - step, wish);
  if (weight_ == 0 && endWeight_ == 0) {  // she no longer follows the target
    target_ = nullptr;
    endWeight_ = 1;
    seconds_ = 0.5f;
  }
  if (!neck_ || !head_ || weight_ == 0) return;
  const vec3 ahead = head_->VectorToWorld({0, 0, 1});
  if (target) {
    const vec3 wanted = Normal(*target - head_->PointToWorld(EyeController::betweenEyes));
    direction_ = weight_ < 0.1f ? wanted : Normal(Lerp(direction_, wanted, 6 * Now.delta));
  }
  const quat turn = FromTo(ahead, direction_);
  const float angle = glm::angle(turn);
  const float share = weight_ * weight_ * (3 - 2 * weight_) * (angle > farthest ? farthest / angle : 1);
  const quat none(1, 0, 0, 0), before = head_->Rotation();
  neck_->SetRotation(Slerp(none, turn, share * neckShare) * neck_->Rotation());
  head_->SetRotation(Slerp(none, turn, share) * before);
}
}  // namespace Live
