// The numbers of the live that is being played, and its outcome when it is over.
#pragma once

#include <array>

#include "engine/fields.h"

namespace Live::InGame {
// The judgement of a note, from worst to best. None: it has no judgement yet.
enum class TimingResultType { None, Miss, Bad, Good, Great, Perfect };
NAMES(TimingResultType, None, Miss, Bad, Good, Great, Perfect)
inline constexpr size_t timingResults = 6;

enum class StageClearType { None, Clear, GameOver, Retire };  // how a live ended; None: it could not be played

struct InGameData {
  float Hp = 0, MaxHp = 0;
  int Score = 0;
  int ComboCount = 0, MaxComboCount = 0;
  int FullComboCount = 0;  // the combo of a play without a break
  std::array<int, timingResults> timingResultCounts{};
  float FeverGauge = 0;
  int MaxFeverGauge = 0;
  bool IsFeverMode = false;     // fever time is running
  bool IsFeverSuccess = false;  // fever time was reached
  int FailMotionCount = 0;
  int ContinueCount = 0;

  bool IsFullCombo() const { return FullComboCount > 0 && MaxComboCount >= FullComboCount; }
  int GetTimingResultCounts(TimingResultType result) const { return timingResultCounts[size_t(result)]; }
};
}  // namespace Live::InGame
