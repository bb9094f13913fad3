#include "game/live/screens/dialogs/dialog_clear.h"

#include "engine/tween.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
REGISTER(DialogClear)

static Tween CountUp(const Ref<Ui::Digits>& digits, int to) {
  digits->value = 0;
  return Animate(
      digits, 0, 1, 0.6f,
      [=](float share) {
        digits->value = Round(double(to) * share);
        SoundSystem::Manager()->PlayCommonSe(9, 47);
      },
      Ease::OutCubic);
}

void DialogClear::Open(const InGameCore& core) {
  const InGameData& data = core.musicGame.data;
  const bool isFullCombo = core.musicGame.IsFullCombo();
  clear_->SetActive(!isFullCombo);
  fullCombo_->SetActive(isFullCombo);
  const int rank = core.musicGame.ScoreRank();
  rank_->Object()->SetActive(rank < 4);
  Tween score = CountUp(score_, data.Score);
  if (rank < 4) {
    const std::string name(1, "sabc"[rank]);
    rank_->sprite = BuiltIn<Sprite>("look/ranks/rank-" + name);
    score.Then([=] { SoundSystem::Manager()->PlaySe("rank_" + name, false, 0.7f); });
  }
  CountUp(combo_, data.MaxComboCount);
  constexpr TimingResultType results[] = {TimingResultType::Perfect, TimingResultType::Great, TimingResultType::Good,
                                          TimingResultType::Bad, TimingResultType::Miss};
  for (size_t i = 0; i < counts_.size(); ++i) CountUp(counts_[i], data.GetTimingResultCounts(results[i]));

  const auto sounds = SoundSystem::Manager();
  cheer_ = sounds->PlaySe(FixedSoundConst::CALL_SECRET_01, false, 0, true);
  if (!cheer_) return;
  cheer_->UnitVolume = 1;
  Animate(cheer_, cheer_->volume, 0.5f, 2, Ease::Linear);
}
void DialogClear::OnDestroy() {
  if (cheer_) cheer_->Stop(0.5f);
}
}  // namespace Live::InGame
