#include "game/characters/physics/capsule_collider.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace Live {
REGISTER(CapsuleCollider)

void CapsuleCollider::SetUp(Ref<GameObject> child, float radius, const vec3& offset) {
  child_ = child;
  firstRadius_ = radius;
  firstOffset_ = offset;
  Reset();
}
void CapsuleCollider::ChangeRadius(float radius, float seconds) {
  radiusTween_.Stop();
  radiusTween_ = Animate(this, radius_, radius, seconds);
}
void CapsuleCollider::ChangeOffset(const vec3& offset, float seconds) {
  offsetTween_.Stop();
  offsetTween_ = Animate(this, offset_, offset, seconds);
}
void CapsuleCollider::Reset(float radius, float seconds) {
  ChangeRadius(radius < 0 ? firstRadius_ : radius, seconds);
  ChangeOffset(firstOffset_, 0);
}

void CapsuleCollider::BeginFrame() {
  const Ref<GameObject> object = Object();
  const mat4& toWorld = object->ToWorld();
  const vec3 offset = toWorld * vec4(offset_, 0);
  before_ = now_;
  now_.start = vec3(toWorld[3]) + offset;
  now_.finish = child_ ? child_->Position() + offset : now_.start;
  scaledRadius_ = radius_ * glm::length(vec3(toWorld[0]));
  constexpr float jump = 0.5f;  // metres in a frame
  if (!std::exchange(hasMoved_, true) || glm::distance(before_.start, now_.start) > jump) before_ = now_;
  ends_ = now_;
}
void CapsuleCollider::Move(float share) {
  ends_ = {glm::mix(before_.start, now_.start, share), glm::mix(before_.finish, now_.finish, share)};
}

// How far along from a to b the point lies that is nearest to `point`, from 0 to 1.
static float ShareOnLine(const vec3& point, const vec3& a, const vec3& b) {
  const vec3 along = b - a;
  const float square = glm::dot(along, along);
  return square > 0 ? Clamp01(glm::dot(point - a, along) / square) : 0;
}

bool CapsuleCollider::PushOut(vec3& center, float ballRadius) const {
  const vec3 nearest = glm::mix(ends_.start, ends_.finish, ShareOnLine(center, ends_.start, ends_.finish));
  const vec3 away = center - nearest;
  const float least = scaledRadius_ + ballRadius, square = glm::dot(away, away);
  if (square >= least * least || square < 1e-10f) return false;
  center = nearest + away * (least / std::sqrt(square));
  return true;
}

bool CapsuleCollider::PushUp(vec3& center, float ballRadius) const {
  const vec3 axis = Normal(ends_.finish - ends_.start), up = Normal(vec3(0, 1, 0) - axis * axis.y);
  const vec3 away = center - glm::mix(ends_.start, ends_.finish, ShareOnLine(center, ends_.start, ends_.finish));
  const float least = scaledRadius_ + ballRadius, square = glm::dot(away, away), height = glm::dot(away, up);
  if (square >= least * least || up == vec3(0)) return false;
  center += up * (std::sqrt(least * least - square + height * height) - height);
  return true;
}

bool CapsuleCollider::PushOut(vec3& a, vec3& b, float ballRadius) const {
  // Two rounds of the nearest points are near enough for short lines.
  float share = 0.5f;
  vec3 onLine, onAxis;
  for (int round = 0; round < 2; ++round) {
    onLine = glm::mix(a, b, share);
    onAxis = glm::mix(ends_.start, ends_.finish, ShareOnLine(onLine, ends_.start, ends_.finish));
    share = ShareOnLine(onAxis, a, b);
  }
  onLine = glm::mix(a, b, share);
  const vec3 away = onLine - onAxis;
  const float least = scaledRadius_ + ballRadius, distance = glm::length(away);
  if (distance >= least || distance < 1e-5f) return false;
  constexpr float yielding = 0.5f;  // cloth gives way by and by, so that it does not tremble between two capsules
  const float nearer = (1 - share) * (1 - share) + share * share;
  const vec3 push = away * (yielding * (least - distance) / distance / nearer);
  a += push * (1 - share);
  b += push * share;
  return true;
}
}  // namespace Live
