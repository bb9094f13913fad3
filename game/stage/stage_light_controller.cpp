#include "game/stage/stage_light_controller.h"

#include <algorithm>
#include <cmath>

#include <glm/trigonometric.hpp>

namespace Live {
REGISTER(StageLightController)

void StageLightController::Awake() {
  light_ = Object()->Get<LightMapVolume>();
  base_ = center_ = Object()->localPosition;
  aim_.direction = earlierAim_.direction = Normal(Object()->VectorToWorld({0, 0, 1}));
}

float StageLightController::Ramp::At(double now) const {
  return seconds > 0 ? Lerp(from, to, float(now - since) / seconds) : to;
}
float StageLightController::AlphaAt(double seconds) const {
  if (fadeSeconds_ <= 0) return fadeTo_;
  const float way = std::max(0.0f, float(seconds - fadeSince_) / fadeSeconds_);
  return fadeFrom_ + Clamp(fadeTo_ - fadeFrom_, -way, way);
}
void StageLightController::StartFade(double since, float time, float targetAlpha) {
  fadeFrom_ = AlphaAt(since);
  fadeTo_ = std::max(0.0f, targetAlpha);
  fadeSeconds_ = time;
  fadeSince_ = since;
}

void StageLightController::Apply(const StageEvent& event, const LightEvent& light, Ref<GameObject> target) {
  const double since = event.ElapsedTime;
  const bool isByNote = event.conditionIndex == 1;
  const bool fades = !isByNote && event.Enables(LightEvent::Fade);
  Object()->SetActive(!event.endFlag || fades);  // a lamp that goes out softly is seen until then
  if (fades)
    StartFade(since, light.lightFadeTime,
              event.Enables(LightEvent::Alpha) ? light.lightAlpha
              : light.lightFadeState           ? 0
                                               : 1);
  else if (!isByNote && event.Enables(LightEvent::Alpha)) SetLightAlpha(light.lightAlpha);

  if (light.followFlag || event.Enables(LightEvent::Angle)) {
    earlierAim_ = aim_;
    aimedSince_ = since;
    if (light.followFlag) aim_.target = target;
    if (event.Enables(LightEvent::Angle))
      aim_.direction = FromAngles({light.lightAngle.x, light.lightAngle.y, 0}) * vec3(0, 0, 1);
  }
  if (event.Enables(LightEvent::Position)) {
    center_ = light.lightPosition;
    base_.y = light.lightPosition.y;
  }
  if (event.Enables(LightEvent::Scale)) Object()->localScale = light.lightScale;
  const float move = std::max(0.0f, light.second);
  if (event.Enables(LightEvent::RevolutionRadius)) radius_ = {radius_.At(since), light.revolutionRadius, move, since};
  const auto turn = [&](Turning& turning, LightEvent::Part part, float speed) {
    turning = {since, turning.At(since), event.Enables(part) ? std::trunc(speed) * 60 : 0};
  };
  turn(revolution_, LightEvent::RevolutionSpeed, light.revolutionSpeed);
  turn(spin_, LightEvent::RotationSpeed, light.rotationSpeed);
  if (event.Enables(LightEvent::TextureColor)) light_->floorColor = Color(vec3(light.textureColor), 1);
  if (event.Enables(LightEvent::ConeColor)) {
    light_->volumeColor = light.coneColor;
    light_->modelColor = light.ambientColor;
  }
}

void StageLightController::TakePlaceOf(const StageLightController& other) {
  base_ = other.base_;
  center_ = other.center_;
  aim_ = other.aim_;
  earlierAim_ = other.earlierAim_;
  aimedSince_ = other.aimedSince_;
  radius_ = other.radius_;
  revolution_ = other.revolution_;
  Object()->localScale = other.Object()->localScale;
  spin_ = other.spin_;
  Object()->SetActive(true);
}

vec3 StageLightController::DirectionOf(const Aim& aim) const {
  return aim.target ? Normal(aim.target->Position() - Object()->Position()) : aim.direction;
}

// A lamp turns quickly, but no beam jumps.
void StageLightController::OnUpdate(double seconds) {
  constexpr float turning = 0.25f;
  GameObject& object = *Object();
  object.localPosition = base_;
  if (const float radius = radius_.At(seconds); radius > 0) {
    const float angle = glm::radians(revolution_.At(seconds));
    object.localPosition = {center_.x - std::cos(angle) * radius, base_.y, center_.z + std::sin(angle) * radius};
  }
  const float share = Clamp01(float(seconds - aimedSince_) / turning);
  const quat from = LookAlong(DirectionOf(earlierAim_)), to = LookAlong(DirectionOf(aim_));
  object.SetRotation(FromAngles({0, spin_.At(seconds), 0}) * Slerp(from, to, share * share * (3 - 2 * share)));

  light_->volumeAlpha = AlphaAt(seconds);
  light_->floorColor.a = light_->volumeAlpha / 4;
}
}  // namespace Live
