#include "game/live/notes/score/score_information.h"

#include "game/live/data/event_type.h"

namespace Live::InGame {
ScoreInformation::ScoreInformation(const Chart& chart, const std::vector<StageEvent>& events) {
  for (const StageEvent& event : events) {
    if (event.EventType == EventType::Fever) (event.endFlag ? FeverEndSecond : FeverStartSecond) = event.ElapsedTime;
    if (event.EventType == EventType::Appeal && !event.As<AppealEvent>().appealMode)
      AppealStartSecond = event.ElapsedTime;
    if (event.EventType == EventType::Miss && !event.endFlag) FailureStartSecond.push_back(event.ElapsedTime);
  }
  for (const ChartNote& note : chart.notes) {
    MaxComboCount += note.taps;
    if (note.time <= AppealStartSecond) NoteCountBeforeAppeal += note.taps;
    if (note.time <= FeverStartSecond) NoteCountBeforeFever += note.taps;
    if (note.time >= FeverStartSecond && note.time <= FeverEndSecond) ++NoteCountForFever;
    if (note.isStar) ++(note.time < FeverStartSecond ? TensionNoteCountBeforeFever : TensionNoteCountAfterFever);
    switch (note.type) {
      case NotesType::Long: ++MaxLongNoteCount; break;
      case NotesType::Rush: ++MaxRushNoteCount; break;
      case NotesType::Trace: ++MaxTraceNoteCount; break;
      default: ++MaxSingleNoteCount;
    }
  }
  const std::vector<ChartNote>& notes = chart.notes;
  FirstNoteCount = notes.size() > 1 && notes[1].time == notes[0].time ? 2 : int(!notes.empty());
}
}  // namespace Live::InGame
