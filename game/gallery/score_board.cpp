/*
 * Shows the tally of the playfield in LateUpdate. Score and gauge glide behind the share, the
 * combo pops when it grows, and the life is only written when it has changed.
 */
#include "game/gallery/score_board.h"

#include <cmath>

namespace Gallery {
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

void ScoreBoard::LateUpdate() {
  const Tally& tally = playfield_->Result();
  // A drop, as after a new beginning, shows at once; a rise covers a fifth of the rest per frame:
  // from 0 towards 0.5 it goes to 0.1, then 0.18.
  shown_ = tally.share < shown_ ? tally.share : shown_ + (tally.share - shown_) * 0.2f;
  // Ends the glide once less than one point of the million is missing.
  if (tally.share - shown_ < 1e-6f) shown_ = tally.share;
  score_->value = int(std::lround(shown_ * 1e6f));
  const float end = shown_ * kGauge;
  for (size_t i = 0; i < lines_.size() && i < 5; ++i)
    lines_[i]->size.x = Clamp(end + kAhead[i] * Clamp01(end / 20), 0, kGauge);
  for (const Rank& rank : all_) {
    const bool isReached = end >= rank.disc->Object()->localPosition.x;
    rank.disc->color = isReached ? kWhite : kFar;
    rank.letter->color = isReached ? kInk : kPale;
  }

  combo_->Object()->Parent()->SetActive(tally.combo > 1);
  // Has to compare before the new combo is written below, or it would never see a rise.
  pop_ = tally.combo > combo_->value ? 1 : pop_ * 0.75f;
  combo_->value = tally.combo;
  combo_->Object()->localScale = vec3(1 + 0.1f * pop_);
  if (lifeShown_ == tally.life) return;
  lifeShown_ = tally.life;
  lifeBar_->size.x = lifeWidth_ * float(tally.life) / 1000;
  life_->text = Format("{0}", tally.life);
}
}  // namespace Gallery
