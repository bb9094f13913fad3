#include "game/live/notes/kinds/note_slidable.h"

#include <algorithm>
#include <limits>

#include <glm/geometric.hpp>

namespace Live::InGame {
double NoteSlidable::SlideTime() const {
  if (isPressed_ || !touch_ || touch_->softLock) return std::numeric_limits<double>::infinity();
  return std::max(slidOnTime_, std::min(slidOnTime_ + NoteConst::slideJudgeTime, HitTime()));
}

void NoteSlidable::OnDue(double time) {
  if (SlideTime() > time) return NoteBase::OnDue(time);
  touch_->ResetRecord();
  Hit(Late(SlideTime()), touch_.Get());
}

bool NoteSlidable::OnTouch(TouchData& touch, const FingerMove& move) {
  const bool isHit = IsSuccessCommonJudge(touch, move.time, glm::distance(entry_->position, move.position));
  if (move.phase == Touch::Began) {
    if (isHit) Hit(Late(move.time), &touch);
    return isHit;
  }
  const bool isSlide = isHit && move.phase == Touch::Moved && touch.HasSlid() && tapsLeft_ == entry_->taps;
  if (isSlide && !touch_) {
    touch_ = &touch;
    slidOnTime_ = move.time;
  } else if (!isSlide && touch_ == &touch) {
    touch_ = nullptr;
  }
  return false;
}

void NoteSingle::Hit(double late, TouchData*) {
  Judge(late, 1);
  Leave();
}

bool NoteLong::OnTouch(TouchData& touch, const FingerMove& move) {
  if (!isPressed_) return NoteSlidable::OnTouch(touch, move);
  if (touch_ != &touch) return false;
  if (move.phase == Touch::Ended) {
    UpdateProgress(move.time);
    FinishAction();
  }
  return true;
}

void NoteLong::UpdateProgress(double time) {
  if (isPressed_) progress_ = Clamp01(float((time + NoteConst::LongNotePerfectMergin - justTime_) / entry_->duration));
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
