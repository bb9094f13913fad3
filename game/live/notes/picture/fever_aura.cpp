#include "game/live/notes/picture/fever_aura.h"

#include <cmath>

namespace Live::InGame {
REGISTER(FeverAura)

void FeverAura::Awake() {
  group_ = Object()->Get<Group>();
  lines_ = Object()->GetAllBelow<Stroke>(Search::All);
  group_->alpha = 0;
}

void FeverAura::Follow(MusicGameManager& game) {
  game_ = &game;
  game.feverManager.FeverChanged.Add(this, &FeverAura::OnFeverChanged);
}

void FeverAura::OnFeverChanged(bool isFever) {
  if (isFever) since_ = game_->notes.ElapsedTime();
}

void FeverAura::LateUpdate() {
  if (!game_) return;
  const double now = game_->notes.ElapsedTime();
  group_->alpha = std::max(0.0f, group_->alpha - 0.1f);
  if (!game_->feverManager.IsFeverTime()) return;
  if (size_ != Object()->Area().size) Lay();
  const float run = 1 - std::pow(1 - Clamp01(float((now - since_) / 0.42)), 3.0f);
  for (const Ref<Stroke>& line : lines_) line->end = run;
  const double beats = (now - since_) * game_->Parameter().complex->chart.bpm / 60;
  group_->alpha = 0.2f + 0.8f * float(std::abs(std::cos(beats * 3.1415927 / 2)));  // brightest on every second one
}

// Down the left side, along the lower edge and up the right one, the ends staggered like those of a tune.
void FeverAura::Lay() {
  constexpr float ends[] = {196, 236, 210, 250, 224};
  size_ = Object()->Area().size;
  for (size_t i = 0; i < lines_.size(); ++i) {
    const float inset = 8 + 7 * float(i % 5), x = size_.x / 2 - inset, low = inset - size_.y / 2;
    const float high = size_.y / 2 - ends[i % 5];
    lines_[i]->points = {{-x, high}, {-x, low}, {x, low}, {x, high}};
    lines_[i]->turn = 60 - inset;
  }
}
}  // namespace Live::InGame
