#include "game/stage/song_camera.h"

#include <cmath>

#include <glm/trigonometric.hpp>

#include "game/characters/dancer.h"
#include "game/live/score_engine.h"
#include "game/live/stage_moment.h"

namespace Live {
using InGame::ScoreEngine;
using InGame::StageMoment;
REGISTER(SongCamera)

void SongCamera::Start() {
  hips_ = Dancer::AllHips();
  turn_ = Object()->LocalRotation();
}

// It starts at her, and draws back until she is seen from hat to shoes. Tells the angle of its lens.
float SongCamera::Follow(const GameObject& hips, double since) {
  constexpr float distance = 3.7f, height = 1.73f, kept = 0.9f;  // of the way, in 1/60 s
  const float away = distance * (1 - float(std::pow(kept, 60 * (StageMoment::moment - since))));
  const vec3 her = hips.Position() + vec3(0, 0.25f, 0), from(her.x, height, her.z + away);
  Object()->SetPosition(from);
  Object()->SetRotation(LookAlong(her - from));
  return 30;
}

// The angle is meant for 16 : 9. A narrower picture grows upwards, so that nobody is cut off at the sides.
void SongCamera::LateUpdate() {
  const Ref<Camera> camera = Object()->Get<Camera>();
  const vec2 size = camera->Size();
  const float narrower = std::max(1.0f, 16 / 9.0f * size.y / size.x);
  float angle = Object()->Parent()->localScale.z;
  const Live::InGame::Performance& now = ScoreEngine::OfStage()->Present();
  if (now.kind == now.Miss) {
    angle = Follow(*hips_[size_t(Clamp(now.position, 1, 5))], now.since);
  } else {
    Object()->localPosition = vec3(0);
    Object()->SetLocalRotation(turn_);
  }
  const float half = glm::radians(angle) / 2;
  camera->fieldOfView = glm::degrees(2 * std::atan(std::tan(half) * narrower));
}
}  // namespace Live
