// Statistics of a chart, which the rules need before its first note.
#pragma once

#include "game/live/data/complex.h"

namespace Live::InGame {
struct ScoreInformation {
  int MaxComboCount = 0;                                                // the combo of a play without a break
  int NoteCountBeforeFever = 0, NoteCountBeforeAppeal = 0;              // judgements before these sections
  int NoteCountForFever = 0;                                            // notes in fever time; a rush is one
  int TensionNoteCountBeforeFever = 0, TensionNoteCountAfterFever = 0;  // star notes before it, and from then on
  int MaxSingleNoteCount = 0, MaxLongNoteCount = 0, MaxRushNoteCount = 0, MaxTraceNoteCount = 0;
  double FeverStartSecond = 0, FeverEndSecond = 0, AppealStartSecond = 0;  // 0 when the song has no such section
  std::vector<double> FailureStartSecond;                                  // where a dancer may slip
  int FirstNoteCount = 0;                                                  // 1, or 2 at the same time

  ScoreInformation() = default;
  ScoreInformation(const Chart& chart, const std::vector<StageEvent>& events);
};
}  // namespace Live::InGame
