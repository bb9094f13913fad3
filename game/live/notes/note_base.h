// One note in play. This class holds what the pictures need of every note. The rules of each kind stand in the derived
// classes.
#pragma once

#include "game/live/data/chart.h"
#include "game/live/notes/finger.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
class NoteManager;

class NoteBase : public Thing {
 public:
  const ChartNote& Entry() const { return *entry_; }
  int Number() const { return number_; }  // the first note of a play has number 0

  // Times are in seconds of the song and include the player's timing setting.
  double StartTime() const { return startTime_; }  // the ring begins to close
  double JustTime() const { return justTime_; }    // the right time for a touch; for a rush that of the next tap
  double ActionEndTime() const { return justTime_ + entry_->duration; }

  bool IsPressed() const { return isPressed_; }  // true while a hold or a trace is being played
  // The finished share of a hold (its time), a trace (its path) or a rush (its taps), from 0 to 1.
  float Progress() const { return progress_; }
  int TapsLeft() const { return tapsLeft_; }
  // The place to touch at this time. On a trace it moves along the path with the music.
  vec2 PositionAt(double time) const;

 protected:
  friend class NoteManager;
  virtual void OnCreated() {}
  // The next thing that happens without a finger, and its time: the note is missed, a hold is over, or the note plays
  // itself.
  virtual double DueTime() const;
  virtual void OnDue(double time);
  // The largest distance of a touch from the centre, and whether the note accepts a new finger.
  virtual float Reach() const { return NoteConst::JudgeCircleSize * NoteConst::HitScaleAdjust; }
  virtual bool IsOpen() const { return !isPressed_; }
  // Called for the one note that the touch is meant for.
  virtual void OnTouchBegan(TouchData& touch, double time) { Hit(Late(time), &touch); }
  virtual bool OnTouchMoved(TouchData& touch, double time) = 0;  // true: the movement belongs to this note alone
  virtual void OnTouchEnded(TouchData&, double) {}
  virtual void Hit(double late, TouchData* touch) = 0;  // `touch` is null when the note plays itself
  virtual void UpdateProgress(double) {}

  double HitTime() const;  // the time of a perfect touch, with the player's icon timing
  double Late(double time) const { return time - HitTime(); }
  bool IsSuccessCommonJudge(const TouchData& touch, double time, float distance) const;
  void Judge(double late, float scoreAddRate);
  void Press(double late, TouchData* touch);  // judges the start of a hold or a trace, and binds the finger to it
  void FinishAction();                        // ends a hold or a trace and gives its points
  void Leave();

  NoteManager* manager_ = nullptr;
  const ChartNote* entry_ = nullptr;
  int number_ = 0;
  double startTime_ = 0, justTime_ = 0;
  TimingResultType result_ = TimingResultType::None;
  bool isPressed_ = false;
  float progress_ = 0;
  int tapsLeft_ = 1;
  Ref<TouchData> touch_;  // the finger that holds the note, or rests on it
};
}  // namespace Live::InGame
