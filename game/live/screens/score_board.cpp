#include "game/live/screens/score_board.h"

#include <cmath>

namespace Live::InGame {
REGISTER(ScoreBoard)

static constexpr float kGauge = 358;                  // units from end to end
static constexpr float kAhead[] = {-6, 2, -3, 6, 0};  // the lines end like a tune, not in a row
static constexpr Color kFar{0.184f, 0.337f, 0.384f, 1}, kPale{0.663f, 0.788f, 0.812f, 1},
    kInk{0.07f, 0.204f, 0.247f, 1};

void ScoreBoard::Awake() {
  lines_ = gauge_->Children();
  for (const Ref<GameObject>& rank : ranks_->Children())
    all_.push_back({rank->Get<Image>(), rank->GetBelow<Text>(Search::All)});
  lifeWidth_ = lifeBar_->size.x;
}

// From one rank to the next it grows evenly.
float ScoreBoard::GaugeOf(int score) const {
  float place = 0, from = 0;
  for (size_t i = 0; i < all_.size(); ++i) {
    const auto to = float(game_->Parameter().unit.rankScores[all_.size() - 1 - i]);
    if (float(score) < to) return Lerp(place, all_[i].Place(), (float(score) - from) / (to - from));
    place = all_[i].Place();
    from = to;
  }
  return kGauge;
}

void ScoreBoard::LateUpdate() {
  if (!game_) return;
  const InGameData& data = game_->data;
  shown_ = float(data.Score) < shown_ ? float(data.Score) : shown_ + (float(data.Score) - shown_) * 0.2f;
  if (float(data.Score) - shown_ < 1) shown_ = float(data.Score);
  score_->value = int(shown_);
  const float end = GaugeOf(score_->value);
  for (size_t i = 0; i < lines_.size() && i < 5; ++i)
    lines_[i]->size.x = Clamp(end + kAhead[i] * Clamp01(end / 20), 0, kGauge);
  for (const Rank& rank : all_) {
    const bool isReached = end >= rank.Place();
    rank.disc->color = isReached ? kWhite : kFar;
    rank.letter->color = isReached ? kInk : kPale;
  }

  combo_->Object()->Parent()->SetActive(data.ComboCount > 1);
  pop_ = data.ComboCount > combo_->value ? 1 : pop_ * 0.75f;
  combo_->value = data.ComboCount;
  combo_->Object()->localScale = vec3(1 + 0.1f * pop_);
  const int life = int(std::ceil(data.Hp));
  if (lifeShown_ == life) return;
  lifeShown_ = life;
  lifeBar_->size.x = data.MaxHp > 0 ? lifeWidth_ * data.Hp / data.MaxHp : 0;
  life_->text = Format("{0}", life);
}
}  // namespace Live::InGame
