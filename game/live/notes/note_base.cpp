#include "game/live/notes/note_base.h"

#include "game/live/notes/note_manager.h"

namespace Live::InGame {
vec2 NoteBase::PositionAt(double time) const {
  const std::vector<vec2>& path = entry_->path;
  if (path.empty()) return entry_->position;
  const float step = Clamp01(float((time - justTime_) / entry_->duration)) * float(path.size() - 1);
  const auto from = size_t(step);
  return Lerp(path[from], path[std::min(from + 1, path.size() - 1)], step - float(from));
}

double NoteBase::HitTime() const { return justTime_ - manager_->Parameter().iconTiming / NoteConst::frameRate; }

double NoteBase::DueTime() const {
  if (isPressed_) return ActionEndTime();
  return manager_->Parameter().isAutoPlay ? justTime_ : HitTime() + manager_->Windows().TooLate();
}

void NoteBase::OnDue(double time) {
  if (isPressed_) {
    UpdateProgress(time);
    FinishAction();
  } else if (manager_->Parameter().isAutoPlay) {
    Hit(0, nullptr);
  } else {
    Judge(manager_->Windows().TooLate(), 0);
    Leave();
  }
}

bool NoteBase::IsSuccessCommonJudge(const TouchData& touch, double time, float distance) const {
  return !touch.softLock && distance <= Reach() && manager_->Windows().Judge(Late(time)) > TimingResultType::Miss;
}

void NoteBase::Judge(double late, float scoreAddRate) {
  result_ = manager_->Windows().Judge(late);
  manager_->JudgeEnd({.note = *this, .result = result_, .late = late, .scoreAddRate = scoreAddRate});
}

void NoteBase::Press(double late, TouchData* touch) {
  isPressed_ = true;
  touch_ = touch;
  if (touch) touch->softLock = true;
  Judge(late, 0);
}

void NoteBase::FinishAction() {
  manager_->JudgeEnd({.note = *this, .result = result_, .isCounted = false, .scoreAddRate = 0.5f + 0.5f * progress_});
  Leave();
}

void NoteBase::Leave() { manager_->Unuse(*this); }
}  // namespace Live::InGame
