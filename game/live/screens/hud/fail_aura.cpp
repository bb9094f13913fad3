#include "game/live/screens/hud/fail_aura.h"

#include "engine/canvas.h"

#include <cmath>

#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(FailAura)

void FailAura::Follow(const MusicGameManager& game, const ScoreEngine& stage) {
  game_ = &game;
  stage_ = &stage;
}

// In fever time the five lines take the place of the frame.
bool FailAura::IsDue() const {
  if (!game_->IsMusicGamePlaying() || game_->feverManager.IsFeverTime()) return false;
  const bool isLow = game_->Parameter().inGameType != InGameType::MV && game_->data.Hp <= game_->data.MaxHp * 0.25f;
  return isLow || stage_->Present().kind == Performance::Miss;
}

void FailAura::LateUpdate() {
  color.a = 0;
  if (!game_) return;
  strength_ = Clamp01(strength_ + (IsDue() ? 0.05f : -0.05f));
  const double turns = game_->notes.ElapsedTime() / 3;
  const float breath = 0.2f + 0.8f * std::abs(std::sin(float(turns - std::floor(turns)) * 6.2831853f));
  color.a = strength_ * breath;
}

void FailAura::Build(Shape& shape) {
  constexpr float width = 12, alphas[] = {0.55f, 0.42f, 0.3f, 0.19f, 0.09f};
  for (size_t i = 0; i < 5; ++i) {
    const vec2 far = Object()->Area().size / 2.0f - width * float(i);
    Color band = Look::poppy;
    band.a = alphas[i] * color.a;
    for (const float side : {-far.y, far.y - width}) shape.AddRect({{-far.x, side}, {2 * far.x, width}}, {}, band);
    for (const float side : {-far.x, far.x - width})
      shape.AddRect({{side, width - far.y}, {width, 2 * (far.y - width)}}, {}, band);
  }
}
}  // namespace Live::InGame
