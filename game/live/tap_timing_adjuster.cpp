/*
 * Plays a steady beat, gathers how late each hit was and turns that into a correction in frames.
 * StartAdjuster loads the beat, Play starts notes and music once it is there, and Update passes
 * touches and keys to the game, whose judgements fill diffs_. The averages cover what diffs_ holds
 * at that moment, so they are read after IsOver returns true.
 */
#include "game/live/tap_timing_adjuster.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

#include "game/data/settings/local_data_manager.h"
#include "game/live/data/data_sources.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
void TapTimingAdjuster::OnInitialize() {
  oldFrameRate_ = Object()->GetScene()->FrameRate();
  Object()->GetScene()->SetFrameRate(NoteConst::frameRate);
  keys_.Open();
}
void TapTimingAdjuster::OnFinalize() {
  keys_.Close();
  Object()->GetScene()->SetFrameRate(oldFrameRate_);
  if (const Ref<LiveSoundManager> sounds = SoundSystem::Manager()) sounds->Clear();
}

void TapTimingAdjuster::StartAdjuster(AdjustType type, bool isAuto) {
  if (std::exchange(isStarted_, true)) return;
  adjustType = type;
  SoundSystem::Manager()->Clear();
  game.Judged.Add(this, [this](const Judgement& judgement) {
    // Misses add nothing, so HasResult counts hits and not notes.
    if (judgement.result > TimingResultType::Miss) diffs_.push_back(judgement.late);
  });
  DataSources::LoadComplex({.scoreName = "tempo_00"}, this, [=, this](auto complex) { Play(complex, isAuto); });
}

void TapTimingAdjuster::Play(std::shared_ptr<const Complex> complex, bool isAuto) {
  // Set before the check, so that after a failed load IsOver depends on the sound status alone.
  isLoaded_ = true;
  if (!complex) return;
  const double rhythmTiming = LocalDataManager::Settings().rhythmTiming;  // lives use this setting too
  game.OnGameStart({.complex = std::move(complex), .notes = {.rhythmTiming = rhythmTiming, .isAutoPlay = isAuto}});
  game.notes.Windows().SetupTimingData(0, 2);  // half a beat: a stray touch must not move all others to the next note
  SoundSystem::Manager()->PlayTempoBgm(adjustType == AdjustType::Sound ? 1 : 0);
}

bool TapTimingAdjuster::IsOver() const {
  return isLoaded_ && SoundSystem::Manager()->GetStatusBgm() == SoundSource::Ended;
}

void TapTimingAdjuster::Update() {
  const double time = game.IsMusicGamePlaying() ? SoundSystem::Manager()->ElapsedTimeBgm() : 0;
  // At zero the music has not begun to sound, and nothing is read or judged yet.
  if (time == 0) return;
  ReadFingers(time, fingers_);
  keys_.Aim(fingers_, game.notes, time);
  game.Update(time, fingers_);
}

bool TapTimingAdjuster::HasResult() const {
  constexpr size_t fewest = 8;  // a quarter of the beats
  return diffs_.size() >= fewest;
}

double TapTimingAdjuster::GetDiffAverage() const {
  const auto average = [](const std::vector<double>& values) {
    return values.empty() ? 0 : std::accumulate(values.begin(), values.end(), 0.0) / double(values.size());
  };
  const double middle = average(diffs_);
  std::vector<double> near = diffs_;
  for (double& diff : near) diff = (diff - middle) * (diff - middle);
  const double deviation = std::sqrt(average(near));
  near = diffs_;
  // One far tap widens the deviation but still falls outside it: 0.04, 0.04, 0.04 and 0.20 have
  // the mean 0.08 and the deviation 0.069, so 0.20 is dropped and the result is 0.04. With equal
  // taps the deviation is 0 and `>=` drops them all, hence the fallback to the mean.
  std::erase_if(near, [&](double diff) { return std::abs(diff - middle) >= deviation; });
  return near.empty() ? middle : average(near);  // none is near when all are equally far
}

int TapTimingAdjuster::GetDiffAverageFrame() const {
  // The sign turns because a late player needs his touches moved earlier: 0.043 s late at 60
  // frames a second is 2.58 frames, which gives -3.
  return HasResult() ? -int(std::nearbyint(GetDiffAverage() * NoteConst::frameRate)) : 0;
}
}  // namespace Live::InGame
