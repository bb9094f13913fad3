#include "game/stage/effects/lamp.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/camera.h"

namespace Live {
// Lamps take a few frames to turn: a beam that jumps looks like a mistake of the picture.
static constexpr float kTurn = 0.16f;
static constexpr float kOnFloor = 0.13f;
static constexpr vec2 kStageFrom{-5.5f, -4.5f}, kStageTo{5.5f, 4};

Lamp::Lamp(Ref<GameObject> object, float angle)
    : object_(object),
      beam_(object->GetBelow<MeshRenderer>(Search::All)),
      floor_(FloorMark::Make(object->Parent(), 0.008f)),
      width_(std::tan(glm::radians(angle / 2))),
      way_(object->VectorToWorld({0, 0, 1})) {}

float Lamp::StrengthAt(double moment) const {
  return Lerp(from_, to_, fadeSeconds_ > 0 ? Clamp01(float(moment - fadeSince_) / fadeSeconds_) : 1);
}

void Lamp::Take(const LightEvent& key, double moment) {
  if (key.coneColor) color_ = *key.coneColor;
  if (key.lightAlpha) {
    from_ = StrengthAt(moment);
    to_ = *key.lightAlpha;
    fadeSince_ = moment;
    fadeSeconds_ = key.lightFadeTime;
  }
  if (key.formationIndex) follows_ = *key.formationIndex;
  if (key.lightAngle) {
    follows_ = 0;
    way_ = FromAngles({key.lightAngle->x, key.lightAngle->y, 0}) * vec3(0, 0, 1);
  }
}

void Lamp::Step(const std::vector<Ref<GameObject>>& dancers, double moment, bool isNew) {
  strength_ = StrengthAt(moment);
  const vec3 to = follows_ > 0 && size_t(follows_) < dancers.size() && dancers[size_t(follows_)]
                      ? dancers[size_t(follows_)]->Position() - object_->Position()
                      : way_;
  object_->SetRotation(Slerp(object_->Rotation(), LookAlong(to), isNew ? 1 : kTurn));

  // Those of the lamps in front fill the whole picture and are hardly seen.
  const int least = object_->Position().z > 0 ? 2 : 1;
  beam_->isVisible = Quality() >= least && strength_ > 0.01f;
  if (beam_->isVisible) beam_->OwnMaterial().Set("_Color", color_ * strength_);
  LightFloor();
}

void Lamp::LightFloor() {
  const vec3 at = object_->Position(), way = Normal(object_->VectorToWorld({0, 0, 1}));
  Color light = kClear;
  float distance = 0;
  vec3 hit(0);
  if (way.y < -0.1f) {
    distance = at.y / -way.y;
    hit = at + way * distance;
    if (hit.x > kStageFrom.x && hit.x < kStageTo.x && hit.z > kStageFrom.y && hit.z < kStageTo.y)
      light = vec4(vec3(color_) * strength_ * kOnFloor, 0);
  }
  const float radius = distance * width_;
  floor_->Show(hit, way, {radius / std::max(-way.y, 0.1f), radius}, light);
}
}  // namespace Live
