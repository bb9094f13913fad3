// A note whose path the finger follows. It starts when a finger on its first point moves along the path.
#pragma once

#include "game/live/notes/note_base.h"

namespace Live::InGame {
class NoteTrace : public NoteBase {
  void OnCreated() override { reached_ = 0; }
  double DueTime() const override { return isPressed_ ? endTime_ : NoteBase::DueTime(); }
  float Reach() const override { return 0.8f * NoteBase::Reach(); }
  bool IsOpen() const override { return !isPressed_ && !touch_; }
  void OnTouchBegan(TouchData& touch, double) override { touch_ = &touch; }  // this finger may start the trace
  bool OnTouchMoved(TouchData& touch, double time) override;
  void Hit(double late, TouchData* touch) override;
  void UpdateProgress(double time) override;

  bool Start(TouchData& touch, double time);
  bool Follow(TouchData& touch);
  vec2 Way(size_t point) const;  // direction of the path at this point
  bool IsCrossed(size_t point, vec2 from, vec2 to) const;

  size_t reached_ = 0;  // index of the last path point that the finger has passed
  double endTime_ = 0;
};
}  // namespace Live::InGame
