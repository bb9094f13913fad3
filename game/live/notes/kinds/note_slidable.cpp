#include "game/live/notes/kinds/note_slidable.h"

#include <algorithm>
#include <limits>

#include <glm/geometric.hpp>

namespace Live::InGame {
double NoteSlidable::SlideTime() const {
  if (isPressed_ || !touch_ || touch_->softLock || !touch_->HasSlid()) return std::numeric_limits<double>::infinity();
  return std::max(slidOnTime_, HitTime());
}

void NoteSlidable::OnDue(double time) {
  const double slideTime = SlideTime();
  if (slideTime > time) return NoteBase::OnDue(time);
  touch_->ResetRecord();
  Hit(Late(slideTime), touch_.Get());
}

bool NoteSlidable::OnTouchMoved(TouchData& touch, double time) {
  const auto distance = [this](const TouchData& one) { return glm::distance(entry_->position, one.currentPosition); };
  const bool isSlide =
      touch.HasSlid() && tapsLeft_ == entry_->taps && IsSuccessCommonJudge(touch, time, distance(touch));
  // A finger on a neighbouring note may rest here, too.
  if (isSlide && (!touch_ || !touch_->HasSlid() || distance(touch) < distance(*touch_))) {
    touch_ = &touch;
    slidOnTime_ = time;
  } else if (!isSlide && touch_ == &touch) {
    touch_ = nullptr;
  }
  return false;
}

void NoteSingle::Hit(double late, TouchData*) {
  Judge(late, 1);
  Leave();
}

bool NoteLong::OnTouchMoved(TouchData& touch, double time) {
  return isPressed_ ? touch_ == &touch : NoteSlidable::OnTouchMoved(touch, time);
}

void NoteLong::OnTouchEnded(TouchData& touch, double time) {
  if (!isPressed_ || touch_ != &touch) return;
  UpdateProgress(time);
  FinishAction();
}

void NoteLong::UpdateProgress(double time) {
  if (isPressed_) progress_ = Clamp01(float((time + NoteConst::LongNotePerfectMargin - justTime_) / entry_->duration));
}

void NoteRush::Hit(double late, TouchData*) {
  touch_ = nullptr;
  --tapsLeft_;
  progress_ = 1 - float(tapsLeft_) / float(entry_->taps);
  if (tapsLeft_ > 0) {
    startTime_ += entry_->tapInterval;
    justTime_ += entry_->tapInterval;
  }
  Judge(late, 1);
  if (tapsLeft_ == 0) Leave();
}
}  // namespace Live::InGame
