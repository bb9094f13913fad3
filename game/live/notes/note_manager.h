// The notes in play. Each one appears 1.5 s before its time, is hit by a finger or missed, and ends in a judgement.
// This class draws nothing, plays no sound, counts no points and reads no clock. The same touches at the same times of
// the song give the same judgements at any frame rate.
//
//   NoteManager notes;
//   notes.JudgeEnd = [&](const Judgement& judgement) { ... };
//   notes.SetupGameParameter({.difficulty = DifficultyType::Hard, .isAutoPlay = true});
//   notes.Play(complex->chart);
//   notes.Update(time, fingers);  // in every frame
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <span>

#include "engine/ref_list.h"
#include "game/live/notes/note_base.h"
#include "game/live/notes/timing_windows.h"

namespace Live::InGame {
struct NoteParameter {
  DifficultyType difficulty = DifficultyType::Easy;
  float noteSpeed = 80;     // 10 to 100; rings close in 120 - noteSpeed frames
  double rhythmTiming = 0;  // frames that are added to the time of every note
  double iconTiming = 0;    // frames by which touches, but not releases, are expected earlier
  bool isAutoPlay = false;  // notes play themselves and ignore touches

  double TimeOf(const ChartNote& note) const { return note.time + rhythmTiming / NoteConst::frameRate; }
  double ApproachTime() const { return (120 - noteSpeed) / NoteConst::frameRate; }
};

struct Judgement {
  NoteBase& note;
  TimingResultType result;
  double late = 0;         // seconds; negative for an early touch
  bool isCounted = true;   // false at the end of a hold or a trace, whose start has counted already
  float scoreAddRate = 1;  // factor for the points
  bool isHealing = false;  // a skill gives life for this note
};

class NoteManager : public Thing {
 public:
  NoteManager();
  ~NoteManager() override;

  std::function<void(const Judgement&)> JudgeEnd;  // called for every judgement, in the order of their times
  std::function<void(NoteBase&)> CreateNoteFunc;   // called for every note that appears
  bool isTouchEnable = true;                       // false: fingers hit nothing

  void SetupGameParameter(const NoteParameter& parameter);
  const NoteParameter& Parameter() const { return parameter_; }
  const TimingWindows& Windows() const { return windows_; }
  TimingWindows& Windows() { return windows_; }    // the next SetupGameParameter takes changes back
  void Play(const Chart& chart, double from = 0);  // the chart must stay in memory until Clear
  void CreateNote(const ChartNote& entry);         // adds a note by hand; the entry must outlive it
  void Update(double time, std::span<const FingerMove> fingers);
  double ElapsedTime() const { return time_; }  // time of the last update; within JudgeEnd that of the judgement
  bool IsFirstNoteAppeared() const;             // the first ring of the chart has begun to close
  // The note that a touch at this time is meant for. `distance` tells how far the touch is from a note.
  NoteBase* NoteFor(double time, const std::function<float(const NoteBase&)>& distance);
  void UnuseAllNote();  // removes all notes without a judgement
  void Clear();         // removes all notes and the chart

  RefList<NoteBase> activeNoteList;  // oldest first

 private:
  friend class NoteBase;
  struct Stock {  // the pool of one kind
    std::vector<std::unique_ptr<NoteBase>> all;
    std::vector<NoteBase*> free;
  };
  Stock& StockOf(NotesType type);
  void Unuse(NoteBase& note);
  void AdvanceTo(double until);
  void Handle(const FingerMove& move);

  std::array<Stock, 4> stocks_;
  std::array<TouchData, 10> touches_;
  std::vector<FingerMove> moves_;  // the events of this frame in the order of their times
  NoteParameter parameter_;
  TimingWindows windows_;
  const Chart* chart_ = nullptr;
  size_t next_ = 0;  // index of the next note in the chart
  int number_ = 0;   // number of the next note
  double time_ = 0;
};
}  // namespace Live::InGame
