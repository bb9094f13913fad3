// Notes that are tapped. A finger that is already down may also slide onto such a note, and hits it at the note's time.
#pragma once

#include "game/live/notes/note_base.h"

namespace Live::InGame {
class NoteSlidable : public NoteBase {
 protected:
  double DueTime() const override { return std::min(SlideTime(), NoteBase::DueTime()); }
  void OnDue(double time) override;
  bool OnTouchMoved(TouchData& touch, double time) override;

 private:
  double SlideTime() const;  // when a finger that rests on the note after a slide hits it
  double slidOnTime_ = 0;
};

class NoteSingle : public NoteSlidable {
  void Hit(double late, TouchData* touch) override;
};

// A note that is held for its duration.
class NoteLong : public NoteSlidable {
  void Hit(double late, TouchData* touch) override { Press(late, touch); }
  bool OnTouchMoved(TouchData& touch, double time) override;
  void OnTouchEnded(TouchData& touch, double time) override;
  void UpdateProgress(double time) override;
};

// A note that is tapped several times. Only the first tap may be a slide.
class NoteRush : public NoteSlidable {
  void Hit(double late, TouchData* touch) override;
};
}  // namespace Live::InGame
