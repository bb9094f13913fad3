#include "game/live/screens/dialogs/dialog_clear.h"

#include "engine/tween.h"

namespace Live::InGame {
REGISTER(DialogClear)

static void CountUp(const Ref<Ui::Digits>& digits, int to) {
  digits->value = 0;
  Animate(
      digits, 0, 1, 0.6f, [=](float share) { digits->value = Round(double(to) * share); }, Ease::OutCubic);
}

void DialogClear::Open(const InGameCore& core) {
  const InGameData& data = core.musicGame.data;
  const bool isFullCombo = core.musicGame.IsFullCombo();
  clear_->SetActive(!isFullCombo);
  fullCombo_->SetActive(isFullCombo);
  const int rank = core.musicGame.ScoreRank();
  rank_->Object()->SetActive(rank < 4);
  if (rank < 4) rank_->sprite = BuiltIn<Sprite>(Format("look/ranks/rank-{0}", std::string(1, "sabc"[rank])));
  CountUp(score_, data.Score);
  CountUp(combo_, data.MaxComboCount);
  constexpr TimingResultType results[] = {TimingResultType::Perfect, TimingResultType::Great, TimingResultType::Good,
                                          TimingResultType::Bad, TimingResultType::Miss};
  for (size_t i = 0; i < counts_.size(); ++i) CountUp(counts_[i], data.GetTimingResultCounts(results[i]));
}
}  // namespace Live::InGame
