// Statistics of a chart, which the rules need before its first note.
#pragma once

#include "game/live/data/complex.h"

namespace Live::InGame {
struct ScoreInformation {
  int MaxComboCount = 0;                                                   // the combo of a play without a break
  int NoteCountBeforeFever = 0, NoteCountBeforeAppeal = 0;                 // judgements before these sections
  int NoteCountForFever = 0;                                               // notes in fever time; a rush is one
  int TensionNoteCountBeforeFever = 0;                                     // star notes before fever time
  double FeverStartSecond = 0, FeverEndSecond = 0, AppealStartSecond = 0;  // 0 when the song has no such section

  ScoreInformation() = default;
  ScoreInformation(const Chart& chart, const std::vector<StageEvent>& events);
};
}  // namespace Live::InGame
