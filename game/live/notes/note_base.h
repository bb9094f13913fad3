// One note in play. How each kind is played stands in the classes derived from this one; what a picture shows of a note
// stands here, for all kinds.
#pragma once

#include "game/live/data/chart.h"
#include "game/live/notes/finger.h"
#include "game/live/notes/note_const.h"

namespace Live::InGame {
class NoteManager;

class NoteBase : public Thing {
 public:
  const ChartNote& Entry() const { return *entry_; }
  int Number() const { return number_; }  // counts up from the first note of the play

  // Seconds in the song, with the player's own timing.
  double StartTime() const { return startTime_; }  // its ring begins to close
  double JustTime() const { return justTime_; }    // it is to be hit: of a rush the next tap
  double ActionEndTime() const { return justTime_ + entry_->duration; }

  bool IsPressed() const { return isPressed_; }  // a hold or a trace under way
  // How much of it is done, from 0 to 1: of a hold the time, of a trace the way, of a rush the taps.
  float Progress() const { return progress_; }
  int TapsLeft() const { return tapsLeft_; }
  // Where it is touched now: on a trace that moves on with the music.
  vec2 PositionAt(double time) const;

 protected:
  friend class NoteManager;
  virtual void OnCreated() {}
  // What happens to it without a finger, and when: it is missed, its action is over, or it is played for the player.
  virtual double DueTime() const;
  virtual void OnDue(double time);
  // How near to its centre a finger must come down, and whether it waits for one.
  virtual float Reach() const { return NoteConst::JudgeCircleSize * NoteConst::HitScaleAdjust; }
  virtual bool IsOpen() const { return !isPressed_; }
  virtual void OnTouchBegan(TouchData& touch, double time) { Hit(Late(time), &touch); }  // it is meant
  virtual bool OnTouchMoved(TouchData& touch, double time) = 0;                          // true: no other note is asked
  virtual void OnTouchEnded(TouchData&, double) {}
  virtual void Hit(double late, TouchData* touch) = 0;  // no touch: it is played for the player
  virtual void UpdateProgress(double) {}

  double HitTime() const;  // when a touch is exactly right: the player may be used to touch early or late
  double Late(double time) const { return time - HitTime(); }
  bool IsSuccessCommonJudge(const TouchData& touch, double time, float distance) const;
  void Judge(double late, float scoreAddRate);
  void Press(double late, TouchData* touch);  // judges it, and the finger stays on it
  void FinishAction();                        // brings the points for what was pressed
  void Leave();

  NoteManager* manager_ = nullptr;
  const ChartNote* entry_ = nullptr;
  int number_ = 0;
  double startTime_ = 0, justTime_ = 0;
  TimingResultType result_ = TimingResultType::None;
  bool isPressed_ = false;
  float progress_ = 0;
  int tapsLeft_ = 1;
  Ref<TouchData> touch_;  // the finger that holds it, or may soon
};
}  // namespace Live::InGame
