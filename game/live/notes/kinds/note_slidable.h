// Notes that are tapped. A finger that is already down may also slide onto one, and hits it when its time has come.
#pragma once

#include "game/live/notes/note_base.h"

namespace Live::InGame {
class NoteSlidable : public NoteBase {
 protected:
  double DueTime() const override { return std::min(SlideTime(), NoteBase::DueTime()); }
  void OnDue(double time) override;
  bool OnTouchMoved(TouchData& touch, double time) override;

 private:
  double SlideTime() const;  // when the finger that has slid onto it hits it
  double slidOnTime_ = 0;
};

class NoteSingle : public NoteSlidable {
  void Hit(double late, TouchData* touch) override;
};

// Held for its duration.
class NoteLong : public NoteSlidable {
  void Hit(double late, TouchData* touch) override { Press(late, touch); }
  bool OnTouchMoved(TouchData& touch, double time) override;
  void OnTouchEnded(TouchData& touch, double time) override;
  void UpdateProgress(double time) override;
};

// Tapped several times; only the first of them may be a slide.
class NoteRush : public NoteSlidable {
  void Hit(double late, TouchData* touch) override;
};
}  // namespace Live::InGame
