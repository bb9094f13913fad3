// Followed along its path, from when a finger on its start moves the way it leads.
#pragma once

#include "game/live/notes/note_base.h"

namespace Live::InGame {
class NoteTrace : public NoteBase {
  void OnCreated() override { reached_ = 0; }
  double DueTime() const override { return isPressed_ ? endTime_ : NoteBase::DueTime(); }
  float Reach() const override { return 0.8f * NoteBase::Reach(); }
  bool IsOpen() const override { return !isPressed_ && !touch_; }
  void OnTouchBegan(TouchData& touch, double) override { touch_ = &touch; }  // it is about to start it
  bool OnTouchMoved(TouchData& touch, double time) override;
  void Hit(double late, TouchData* touch) override;
  void UpdateProgress(double time) override;

  bool Start(TouchData& touch, double time);
  bool Follow(TouchData& touch);
  vec2 Way(size_t point) const;  // where the path leads from there
  bool IsCrossed(size_t point, vec2 from, vec2 to) const;

  size_t reached_ = 0;  // the point of the path
  double endTime_ = 0;
};
}  // namespace Live::InGame
