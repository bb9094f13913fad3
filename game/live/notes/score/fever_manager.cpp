#include "game/live/notes/score/fever_manager.h"

#include <algorithm>
#include <utility>

#include "game/live/notes/score/point_rules.h"

namespace Live::InGame {
namespace {
constexpr float tensionAddTable[timingResults] = {0, 0, 0, 0, 1, 1.5f};
constexpr float tensionBonusNoteAddTable[timingResults] = {0, 0, 0, 0, 10, 15};
constexpr double maxCountDownTime = 5;

float GaugeRate(DifficultyType difficulty) {
  switch (difficulty) {
    case DifficultyType::Easy:
    case DifficultyType::Tutorial: return 0.7f;
    case DifficultyType::Normal: return 0.8f;
    case DifficultyType::Hard: return 0.9f;
    case DifficultyType::Expert: return 1;
    default: return 0;
  }
}
}  // namespace

void FeverManager::SetupFeverData(const ScoreInformation& information, DifficultyType difficulty) {
  const auto great = size_t(TimingResultType::Great);
  const float gauge = float(information.NoteCountBeforeFever) * tensionAddTable[great] +
                      float(information.TensionNoteCountBeforeFever) * tensionBonusNoteAddTable[great];
  data_.MaxFeverGauge = int(gauge * GaugeRate(difficulty));
  bonus_ = PointRules::FeverBonus(information.MaxComboCount, information.NoteCountForFever);
  start_ = information.FeverStartSecond;
  end_ = information.FeverEndSecond;
  isVideo_ = difficulty == DifficultyType::MusicVideo;
  isInPart_ = false;
}

void FeverManager::Update(double time) {
  const bool isInPart = time >= start_ && time < end_;
  if (isInPart == isInPart_) return;
  if (!isInPart) EndFeverTime();
  isInPart_ = isInPart;
  if (isInPart) CheckGotoFeverTime();
}
bool FeverManager::CheckGotoFeverTime(bool isForceGoto) {
  if (!isForceGoto && !isVideo_ && !IsFeverGaugeMax()) return false;
  if (!isVideo_) data_.IsFeverMode = data_.IsFeverSuccess = true;  // a video only has the effects
  FeverChanged(true);
  return true;
}

void FeverManager::EndFeverTime() {
  const bool isShown = std::exchange(data_.IsFeverMode, false) || (isVideo_ && std::exchange(isInPart_, false));
  if (isShown) FeverChanged(false);
}

void FeverManager::AddFeverGauge(TimingResultType result, bool isStar) {
  const float add = (isStar ? tensionBonusNoteAddTable : tensionAddTable)[size_t(result)];
  data_.FeverGauge = std::min(data_.FeverGauge + add, float(data_.MaxFeverGauge));
}

double FeverManager::CountDown(double time) const {
  const double left = start_ - time;
  return IsFeverGaugeMax() && left > 0 && left <= maxCountDownTime ? left : 0;
}
}  // namespace Live::InGame
