// The numbers of the live that is being played, and its outcome when it is over.
#pragma once

#include <algorithm>
#include <array>

#include "engine/fields.h"

namespace Live {
enum class InGameType { None = -1, Live, MV, TestLive, TutorialLive };
}  // namespace Live

namespace Live::InGame {
// The judgement of a note, from worst to best. None: it has no judgement yet.
enum class TimingResultType { None, Miss, Bad, Good, Great, Perfect };
NAMES(TimingResultType, None, Miss, Bad, Good, Great, Perfect)
inline constexpr size_t timingResults = 6;

enum class StageClearType { None, Clear, GameOver, Retire };  // how a live ended; None: it could not be played

struct InGameData {
  // The song and the unit decide these.
  InGameType PlayingInGameType = InGameType::None;
  std::array<int, 4> ScoreRankRate{1, 1, 1, 1};  // the scores for S, A, B and C
  float TensionBonusRate = 0;                    // what a full fever gauge adds to the factor of the points
  int FullComboCount = 0;                        // the combo of a play without a break

  float Hp = 0, MaxHp = 0;
  int Score = 0;
  int ComboCount = 0, MaxComboCount = 0;
  std::array<int, timingResults> timingResultCounts{};
  float FeverGauge = 0;
  int MaxFeverGauge = 0;
  bool IsFeverMode = false;     // fever time is running
  bool IsFeverSuccess = false;  // fever time was reached
  int FailMotionCount = 0;
  int ContinueCount = 0;

  // Begins a new play of the same song.
  void ResetAll(float life) {
    *this = {.PlayingInGameType = PlayingInGameType,
             .ScoreRankRate = ScoreRankRate,
             .TensionBonusRate = TensionBonusRate,
             .FullComboCount = FullComboCount,
             .Hp = life,
             .MaxHp = life};
  }
  void AddTimingResultCount(TimingResultType result, int count) {
    if (result != TimingResultType::None) timingResultCounts[size_t(result)] += count;
  }
  int ScoreRank() const {  // 0 is S, 3 is C, 4 is below C
    return int(std::ranges::find_if(ScoreRankRate, [&](int needed) { return Score >= needed; }) -
               ScoreRankRate.begin());
  }
  bool IsFullCombo() const { return FullComboCount > 0 && MaxComboCount >= FullComboCount; }
  int GetTimingResultCounts(TimingResultType result) const { return timingResultCounts[size_t(result)]; }
};
}  // namespace Live::InGame
