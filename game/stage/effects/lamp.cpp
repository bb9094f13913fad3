#include "game/stage/effects/lamp.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/camera.h"

namespace Live {
static constexpr float kTurn = 0.16f;        // share of the way that a lamp turns in a frame, so that no beam jumps
static constexpr float kFloorLight = 0.13f;  // brightness of a beam on the floor
static constexpr vec2 kStageFrom{-5.5f, -4.5f}, kStageTo{5.5f, 4};

Lamp::Lamp(Ref<GameObject> object, float angle)
    : object_(object),
      beam_(object->GetBelow<MeshRenderer>(Search::All)),
      floor_(FloorMark::Make(object->Parent(), 0.008f)),
      width_(std::tan(glm::radians(angle / 2))),
      direction_(object->VectorToWorld({0, 0, 1})) {}

float Lamp::StrengthAt(double seconds) const {
  return Lerp(from_, to_, fadeSeconds_ > 0 ? Clamp01(float(seconds - fadeStart_) / fadeSeconds_) : 1);
}

void Lamp::Apply(const LightEvent& key, double seconds) {
  if (key.coneColor) color_ = *key.coneColor;
  if (key.lightAlpha) {
    from_ = StrengthAt(seconds);
    to_ = *key.lightAlpha;
    fadeStart_ = seconds;
    fadeSeconds_ = key.lightFadeTime;
  }
  if (key.formationIndex) followed_ = *key.formationIndex;
  if (key.lightAngle) {
    followed_ = 0;
    direction_ = FromAngles({key.lightAngle->x, key.lightAngle->y, 0}) * vec3(0, 0, 1);
  }
}

void Lamp::Update(const std::vector<Ref<GameObject>>& dancers, double seconds, bool hasJumped) {
  strength_ = StrengthAt(seconds);
  const vec3 to = followed_ > 0 && size_t(followed_) < dancers.size() && dancers[size_t(followed_)]
                      ? dancers[size_t(followed_)]->Position() - object_->Position()
                      : direction_;
  object_->SetRotation(Slerp(object_->Rotation(), LookAlong(to), hasJumped ? 1 : kTurn));

  // The beams of the lamps in front cover the whole picture and are hardly visible.
  const int minimumQuality = object_->Position().z > 0 ? 2 : 1;
  beam_->isVisible = Quality() >= minimumQuality && strength_ > 0.01f;
  if (beam_->isVisible) beam_->OwnMaterial().Set("_Color", color_ * strength_);
  LightFloor();
}

void Lamp::LightFloor() {
  const vec3 position = object_->Position(), direction = Normal(object_->VectorToWorld({0, 0, 1}));
  Color light = kClear;
  float distance = 0;
  vec3 hit(0);
  if (direction.y < -0.1f) {
    distance = position.y / -direction.y;
    hit = position + direction * distance;
    if (hit.x > kStageFrom.x && hit.x < kStageTo.x && hit.z > kStageFrom.y && hit.z < kStageTo.y)
      light = vec4(vec3(color_) * strength_ * kFloorLight, 0);
  }
  const float radius = distance * width_;
  floor_->Show(hit, direction, {radius / std::max(-direction.y, 0.1f), radius}, light);
}
}  // namespace Live
