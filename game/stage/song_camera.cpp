#include "game/stage/song_camera.h"

#include <cmath>

#include <glm/trigonometric.hpp>

#include "game/stage/render_system.h"

namespace Live {
REGISTER(SongCamera)

void SongCamera::FollowSong(Ref<InGame::StageMoment> song) {
  song_ = song;
  hips_ = RenderSystem::Instance()->GetCharacterManager()->AllHips();
}

// The camera starts at the dancer and moves away until she is visible from hat to shoes. Returns the field of view.
float SongCamera::FilmNearby(const GameObject& hips, double since) {
  constexpr float distance = 3.7f, height = 1.73f, remaining = 0.9f;  // share of the way that is left after 1/60 s
  const float away = distance * (1 - float(std::pow(remaining, 60 * (song_->Seconds() - since))));
  const vec3 target = hips.Position() + vec3(0, 0.25f, 0), from(target.x, height, target.z + away);
  Object()->SetPosition(from);
  Object()->SetRotation(LookAlong(target - from));
  return 30;
}

// The field of view is made for 16 : 9. A narrower picture shows more above and below, so that it cuts nobody off at
// the sides.
void SongCamera::LateUpdate() {
  if (!song_) return;
  const Ref<Camera> camera = Object()->Get<Camera>();
  const vec2 size = camera->Size();
  const float narrower = std::max(1.0f, 16 / 9.0f * size.y / size.x);
  float angle = Object()->Parent()->localScale.z;
  const InGame::Performance& now = song_->Director()->Present();
  if (now.kind == now.Miss) {
    angle = FilmNearby(*hips_[size_t(Clamp(now.position, 1, 5))], now.since);
  } else if (now.kind >= now.Result) {  // from the front; who is alone is filmed from nearby
    const vec3 target(0, now.position ? 1.1f : 1.32f, 0), from(0, 1.5f, now.position ? 3.4f : 5.8f);
    Object()->SetPosition(from);
    Object()->SetRotation(LookAlong(target - from));
    angle = 30;
  } else {
    Object()->localPosition = vec3(0);
    Object()->SetLocalRotation(rotation_);
  }
  const float half = glm::radians(angle) / 2;
  camera->fieldOfView = glm::degrees(2 * std::atan(std::tan(half) * narrower));
}
}  // namespace Live
