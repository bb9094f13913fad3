#include "game/live/screens/hud/score_gauge.h"

#include <cmath>
#include <numeric>

#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(ScoreGauge)

namespace {
constexpr float kWhole = 358;                  // length of the gauge
constexpr float kAhead[] = {-6, 2, -3, 6, 0};  // the lines end at different places
}  // namespace

void ScoreGauge::Awake() {
  for (const Ref<Image>& disc : discs_)
    marks_.push_back({disc, disc->Object()->Child(0)->Get<Image>(), disc->Object()->localPosition.x});
}

void ScoreGauge::LateUpdate() {
  if (!game_) return;
  CountTo(game_->data.Score);
  const float end = EndOf(number_->value);
  bool hasChanged = std::exchange(end_, end) != end;
  for (Mark& mark : marks_) {
    const bool isReached = end >= mark.place;
    if (isReached && !mark.isReached) mark.notice = 1;
    mark.isReached = isReached;
    mark.disc->color = isReached ? kWhite : Look::staff;
    mark.letter->color = isReached ? Look::ink : Look::pale;
    mark.disc->Object()->localScale = vec3(1 + 0.7f * mark.notice * mark.notice);
    hasChanged |= mark.notice > 0;
    mark.notice = isReached ? std::max(0.0f, mark.notice - 1 / 30.0f) : 0;
  }
  if (hasChanged) Rebuild();
}

// Counts up in about the same number of frames for any gain.
void ScoreGauge::CountTo(int score) {
  if (std::exchange(target_, score) != score) step_ = std::max(1, int(float(score - number_->value) * 0.07f));
  number_->value = std::min(number_->value + step_, score);
  number_->color = number_->value ? kWhite : number_->zeroColor;
}

float ScoreGauge::EndOf(int score) const {
  const InGameData& play = game_->data;
  // The first song gives an S for a few points. There the lines grow with the song.
  if (play.ScoreRankRate[0] < play.FullComboCount) {
    const auto notes = std::reduce(play.timingResultCounts.begin(), play.timingResultCounts.end());
    return kWhole * Clamp01(float(notes) / float(play.FullComboCount));
  }
  float place = 0, from = 0;
  for (size_t i = 0; i < marks_.size(); ++i) {
    const auto to = float(play.ScoreRankRate[marks_.size() - 1 - i]);
    if (float(score) < to) return Lerp(place, marks_[i].place, (float(score) - from) / (to - from));
    place = marks_[i].place;
    from = to;
  }
  return kWhole;
}

void ScoreGauge::Build(Shape& shape) {
  for (size_t i = 0; i < 5; ++i) {
    const float height = 12 - 6 * float(i), end = Clamp(end_ + kAhead[i] * Clamp01(end_ / 20), 0, kWhole);
    shape.AddStroke(std::array{vec2(0, height), vec2(kWhole, height)}, 4, Look::staff);
    if (end > 0) shape.AddStroke(std::array{vec2(0, height), vec2(end, height)}, 4, Look::lines[i]);
  }
  for (const Mark& mark : marks_)
    if (mark.notice > 0) {  // a ring opens round a new rank
      std::array<vec2, 33> ring;
      for (size_t i = 0; i < ring.size(); ++i) {
        const float angle = float(i) / 32 * 6.2831853f;
        ring[i] = vec2(mark.place, 0) + vec2(std::cos(angle), std::sin(angle)) * (34 - 22 * mark.notice);
      }
      shape.AddStroke(ring, 4 * mark.notice, {1, 1, 1, mark.notice});
    }
}
}  // namespace Live::InGame
