#include "game/live/notes/score/score_information.h"

namespace Live::InGame {
ScoreInformation::ScoreInformation(const Chart& chart, const std::vector<StageEvent>& events) {
  for (const StageEvent& event : events) {
    if (event.EventType == EventType::Fever) (event.endFlag ? FeverEndSecond : FeverStartSecond) = event.ElapsedTime;
    if (event.EventType == EventType::Appeal && !event.As<AppealEvent>().appealMode)
      AppealStartSecond = event.ElapsedTime;
  }
  for (const ChartNote& note : chart.notes) {
    MaxComboCount += note.taps;
    if (note.time <= AppealStartSecond) NoteCountBeforeAppeal += note.taps;
    if (note.time <= FeverStartSecond) NoteCountBeforeFever += note.taps;
    if (note.time >= FeverStartSecond && note.time <= FeverEndSecond) ++NoteCountForFever;
    if (note.isStar && note.time < FeverStartSecond) ++TensionNoteCountBeforeFever;
  }
}
}  // namespace Live::InGame
