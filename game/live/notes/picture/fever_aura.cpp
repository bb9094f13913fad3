#include "game/live/notes/picture/fever_aura.h"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/tween.h"
#include "game/data/settings/local_data_manager.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(FeverAura)

void FeverAura::Awake() {
  group_ = Object()->Get<Group>();
  group_->alpha = 0;
  for (size_t i = 0; i < 10; ++i) {
    const Ref<Stroke> line = GameObject::Make("Line", Object())->Add<Stroke>();
    line->width = i < 5 ? 9 : 5;
    line->color = i < 5 ? Color(1, 1, 1, 0.35f) : Look::lines[i - 5];
    lines_.push_back(line);
  }
}

void FeverAura::Follow(MusicGameManager& game) {
  game_ = &game;
  game.feverManager.FeverChanged.Add(this, &FeverAura::OnFeverChanged);
}

void FeverAura::OnFeverChanged(bool isFever) {
  const SettingData& settings = LocalDataManager::Settings();
  const bool isVideo = game_->Parameter().inGameType == InGameType::MV;
  isOn_ = isFever && (isVideo ? settings.isMvFeverPerformance : settings.isLiveFeverPerformance);
  if (isOn_) since_ = game_->notes.ElapsedTime();
}

void FeverAura::LateUpdate() {
  if (!isOn_) {
    group_->alpha = std::max(0.0f, group_->alpha - 0.1f);
    return;
  }
  if (size_ != Object()->Area().size) Lay();
  const double time = game_->notes.ElapsedTime() - since_;
  Run(time);
  const double beats = time * game_->Parameter().complex->chart.bpm / 60;
  // Brightest on every second one; the first two belong to the run.
  group_->alpha = beats < 2 ? 1 : 0.2f + 0.8f * float(std::abs(std::cos(beats * 3.1415927 / 2)));
}

// Each line starts a little after the one outside it. Its tail follows until the line has left the gauge.
void FeverAura::Run(double seconds) {
  for (size_t i = 0; i < lines_.size(); ++i) {
    const float time = float(seconds) - 0.03f * float(i % 5);
    lines_[i]->end = EaseAt(Ease::OutCubic, Clamp01(time / 0.42f));
    lines_[i]->begin = frame_[i % 5] * EaseAt(Ease::InOutSine, Clamp01((time - 0.1f) / 0.42f));
  }
}

// The path leads from the left end of the gauge to the left edge, along the lower edge and up the right one, where the
// lines end at different heights.
void FeverAura::Lay() {
  constexpr float ends[] = {196, 236, 210, 250, 224};
  constexpr float arch = 216, radius = 200;  // distance of the arch's centre from the upper edge, and its outer radius
  size_ = Object()->Area().size;
  const vec2 out(std::cos(glm::radians(147.6f)), std::sin(glm::radians(147.6f))), down(-out.y, out.x);
  for (size_t i = 0; i < lines_.size(); ++i) {
    const float aside = 7 * float(i % 5), inset = 8 + aside, turn = 60 - inset;
    const float x = size_.x / 2 - inset, low = inset - size_.y / 2, high = size_.y / 2 - ends[i % 5];
    const vec2 from = vec2(0, size_.y / 2 - arch) + out * (radius - aside);
    const float level = size_.y / 2 - 150 - aside;
    const vec2 bend = from + down * ((level - from.y) / down.y);
    lines_[i]->points = {from, bend, {-x, level}, {-x, low}, {x, low}, {x, high}};
    lines_[i]->turn = turn;

    // The length that a round corner saves.
    const auto saved = [&](float angle) { return turn * (2 * std::tan(angle / 2) - angle); };
    const float corner = saved(glm::radians(90.0f));
    const float before = glm::distance(from, bend) + bend.x + x + level - high - saved(glm::radians(57.6f)) - corner;
    frame_[i % 5] = before / (before + high - low + 2 * x + high - low - 2 * corner);
  }
}
}  // namespace Live::InGame
