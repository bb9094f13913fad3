// What the rules need to know of a chart before its first note.
#pragma once

#include "game/live/data/complex.h"

namespace Live::InGame {
struct ScoreInformation {
  int MaxComboCount = 0;                                                   // judgements of a perfect play
  int NoteCountBeforeFever = 0, NoteCountBeforeAppeal = 0;                 // judgements, too
  int NoteCountForFever = 0;                                               // notes in fever time
  int TensionNoteCountBeforeFever = 0;                                     // star notes
  double FeverStartSecond = 0, FeverEndSecond = 0, AppealStartSecond = 0;  // 0: there is none

  ScoreInformation() = default;
  ScoreInformation(const Chart& chart, const std::vector<StageEvent>& events);
};
}  // namespace Live::InGame
