// The numbers of the live that is being played, and its outcome when it is over.
#pragma once

#include <array>

#include "game/live/notes/note_const.h"

namespace Live::InGame {
struct InGameData {
  float Hp = 0, MaxHp = 0;
  int Score = 0;
  int ComboCount = 0, MaxComboCount = 0;
  std::array<int, timingResults> timingResultCounts{};
  float FeverGauge = 0;
  int MaxFeverGauge = 0;
  bool IsFeverMode = false;     // fever time is running
  bool IsFeverSuccess = false;  // it was reached
  int FailMotionCount = 0;
  int ContinueCount = 0;

  int GetTimingResultCounts(TimingResultType result) const { return timingResultCounts[size_t(result)]; }
};
}  // namespace Live::InGame
