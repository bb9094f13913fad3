#include "game/live/screens/dialogs/dialog_clear.h"

#include <algorithm>
#include <cmath>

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

void DialogClear::Fill(const InGameCore& core) {
  const InGameData& data = core.musicGame.data;
  song_->Show(core.parameter);
  fullCombo_->SetActive(core.musicGame.IsFullCombo());
  const int leader = core.parameter.characterUnitData.front().characterId;
  const int rank = core.musicGame.ScoreRank();
  member_->sprite = BuiltIn<Sprite>(Format(
      rank < 3 ? "pictures/cheering/hurray-{0}" : "pictures/figures/chr_{0:00000000}_1/chr_{0:00000000}_1", leader));
  rank_->Object()->SetActive(rank < 4);
  Tween score = CountUp(score_, data.Score);
  if (rank < 4) {
    const std::string name(1, "sabc"[rank]);
    rank_->sprite = BuiltIn<Sprite>("look/ranks/rank-" + name);
    rank_->fill = 0;
    Animate(rank_, rank_->fill, 1, 0.7f, Ease::InOutCubic);
    score.Then([=] { SoundSystem::Manager()->PlayInGameSe("rank_" + name, 0.8f); });
  }
  CountUp(combo_, data.MaxComboCount);
  ShowResults(data);

  cheer_ = SoundSystem::Manager()->PlayInGameSe(FixedSoundConst::CALL_SECRET_01, 0.7f, true, 2);
}

// The bars are logarithmic, so that a few misses are visible beside hundreds of hits.
void DialogClear::ShowResults(const InGameData& data) {
  constexpr TimingResultType results[] = {TimingResultType::Perfect, TimingResultType::Great, TimingResultType::Good,
                                          TimingResultType::Bad, TimingResultType::Miss};
  constexpr Color none{0.616f, 0.706f, 0.729f, 1};
  int most = 1;
  for (const TimingResultType result : results) most = std::max(most, data.GetTimingResultCounts(result));
  for (size_t i = 0; i < results_.size(); ++i) {
    const int count = data.GetTimingResultCounts(results[i]);
    const auto number = results_[i]->Child("Count")->Get<Ui::Digits>();
    if (!count) number->color = none;
    CountUp(number, count);
    const Ref<GameObject> bar = results_[i]->Child("Bar");
    bar->SetActive(count > 0);
    const float whole = results_[i]->Child("Track")->size.x, share = std::log1p(float(count)) / std::log1p(float(most));
    Animate(bar, bar->size.x, whole * share, 0.6f, Ease::OutCubic);
  }
}

void DialogClear::OnFinalize() {
  if (cheer_) cheer_->Stop(0.5f);
}
}  // namespace Live::InGame
