// The notes of a song in play: they come 1.5 s ahead of their time, fingers hit them, and each one ends in a judgement.
// Nothing here draws, sounds or counts points, and no clock is read: the same fingers at the same times of the song
// give the same judgements, in whatever frames they come.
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

#include "engine/event.h"
#include "engine/pool.h"
#include "game/live/notes/note_base.h"
#include "game/live/notes/timing_windows.h"

namespace Live::InGame {
struct NoteParameter {
  DifficultyType difficulty = DifficultyType::Easy;
  float noteSpeed = 80;     // 10 to 100, which lets rings close in 110 to 20 frames
  double rhythmTiming = 0;  // frames by which notes come later than in the chart
  double iconTiming = 0;    // frames that are added to every touch before it is judged
  bool isAutoPlay = false;  // nobody needs to touch anything, and touches do nothing

  double TimeOf(const ChartNote& note) const { return note.time + rhythmTiming / NoteConst::frameRate; }
  double ApproachTime() const { return (120 - noteSpeed) / NoteConst::frameRate; }
};

struct Judgement {
  NoteBase& note;
  TimingResultType result;
  double late = 0;         // seconds; below 0: early
  bool isCounted = true;   // false: the end of a hold or a trace, whose beginning was counted
  float scoreAddRate = 1;  // the share of its points
  bool isHealing = false;  // a skill gives life for it
};

class NoteManager : public Thing {
 public:
  NoteManager();
  ~NoteManager() override;

  std::function<void(const Judgement&)> JudgeEnd;  // hears of every judgement, in the order of the song

  void SetupGameParameter(const NoteParameter& parameter);
  const NoteParameter& Parameter() const { return parameter_; }
  const TimingWindows& Windows() const { return windows_; }
  void Play(const Chart& chart, double from = 0);  // the chart stays where it is until Clear
  void CreateNote(const ChartNote& entry);         // one more, by hand; it stays where it is as long as its note
  void Update(double time, std::span<const FingerMove> fingers);
  double ElapsedTime() const { return time_; }  // of the last update; in JudgeEnd the very moment of the judgement
  // The note that a touch at this moment is meant for, of those that lie within its reach.
  NoteBase* NoteFor(double time, const std::function<float(const NoteBase&)>& distance);
  void UnuseAllNote();  // without a judgement
  void Clear();         // that, and no more are to come

  RefList<NoteBase> activeNoteList;  // the oldest first
  Event<NoteBase&> Created;          // as it comes into play
  Event<NoteBase&> Unused;           // as it leaves, for whatever reason

 private:
  friend class NoteBase;
  struct Stock {  // of one kind as many as a song needs at once
    std::vector<std::unique_ptr<NoteBase>> all;
    std::vector<NoteBase*> free;
  };
  Stock& StockOf(NotesType type);
  void Unuse(NoteBase& note);
  void Pass(double until);
  void Take(const FingerMove& move);

  std::array<Stock, 4> stocks_;
  std::array<TouchData, 10> touches_;
  std::vector<FingerMove> moves_;  // of this frame, in their order
  NoteParameter parameter_;
  TimingWindows windows_;
  const Chart* chart_ = nullptr;
  size_t next_ = 0;  // of its notes
  int number_ = 0;   // of the next one
  double time_ = 0;
};
}  // namespace Live::InGame
