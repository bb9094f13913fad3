/*
 * A carousel whose position at_ is a fraction counted in items, and whose cells take their looks
 * from an animation clip instead of a layout. Drags, flicks and easings change at_; LateUpdate
 * then calls Show, which picks the visible items, poses their cells and reports a new current
 * index. Open has to come first, as it makes the cells. Movements that the carousel makes by
 * itself go through StartEasing and StopEasing, which also send the events for their start and
 * end.
 */
#include "game/ui/lists/animation_scroll_view.h"

#include <cmath>

#include "game/ui/widgets/tween_utility.h"

namespace VX {
// The clip serves as a path: the share picks a moment of it, and nothing plays.
void VX_AnimationScrollCell::SetAnimationTime(float share) {
  if (!path_) path_ = Object()->Get<ClipPlayer>();
  if (!Assert(path_ && !path_->clips.empty(), "Animation is not found!")) return;
  const Ref<Clip>& clip = path_->clips.front();
  path_->Sample(clip->name, Clamp01(share) * clip->length);
}

// ---- cells

void VX_AnimationScrollBase::Open(int index) {
  Object()->SetActive(true);
  MakeCells(cellCount, Object());
  currentCellIndex_ = -1;  // so that the current index is reported again
  SetScrollPositionByIndex(index);
  if (isOrderControl) SortCells();
}
void VX_AnimationScrollBase::ReloadCell() { Show(); }
void VX_AnimationScrollBase::Place(VX_ScrollViewCellBase& cell) {
  // The current item sits in the middle of the clip. With 5 cells and at_ at 3, item 3 gets 0.5,
  // item 4 gets 0.7 and item 1 gets 0.1.
  static_cast<VX_AnimationScrollCell&>(cell).SetAnimationTime(0.5f + (float(cell.Index) - at_) / float(cells_.size()));
}
void VX_AnimationScrollBase::Show() {
  // With 5 cells around item 3 the first one is 1.
  const int current = Round(at_), count = int(cells_.size()), first = current - (count - 1) / 2;
  const bool isOther = first != first_;
  // Poses the cells that stay in view; ShowFrom sees to the change of the range.
  if (std::exchange(shown_, at_) != at_)
    for (const Ref<VX_ScrollViewCellBase>& cell : cells_)
      if (cell->IsActiveCell() && cell->Index >= first && cell->Index < first + count) Place(*cell);
  ShowFrom(first);
  if (isOther && isOrderControl) SortCells();
  if (std::exchange(currentCellIndex_, Reachable(current)) != Reachable(current))
    OnChangeCurrentIndex(currentCellIndex_);
}
// The middle cell is in front; of two neighbours at the same distance the following one is in front.
void VX_AnimationScrollBase::SortCells() {
  // Cells moved to the first place later end up further behind, so this goes from the middle
  // outwards. Around item 3 with 5 cells the order becomes 1, 5, 2, 4, 3.
  const int current = Round(at_);
  for (int away = 0; away <= int(cells_.size()) / 2; ++away)
    for (const int index : {current + away, current - away}) CellFor(index)->Object()->MoveToFirst();
}

void VX_AnimationScrollBase::LateUpdate() {
  if (!IsInitialized()) return MakeCells(0, nullptr);
  if (isHeld_) {
    constexpr float memory = 0.04f;  // seconds of the drag that count for the speed of a flick
    // Items per second, smoothed by the length of the frame, so that the memory does not depend on
    // the frame rate. While the finger rests, the speed decays, and letting go then is no flick.
    const float speed = (at_ - std::exchange(held_, at_)) / Now.delta;
    speed_ += (speed - speed_) * (1 - std::exp(-Now.delta / memory));
  }
  // The time for sliding is over: ease to the nearest item. StartEasing clears restsUntil_, so
  // this happens once.
  if (restsUntil_ && Now.time >= *restsUntil_) StartEasing(Round(at_));
  // Asked before Show, which sets shown_ to at_.
  const bool hasMoved = at_ != shown_;
  Show();
  if (hasMoved) OnMovingScroll();
  // The tween leaves just a mark, so that the end is reported after the final position has been
  // shown.
  if (std::exchange(hasArrived_, false)) OnEasingEnd();
}

// ---- by itself

static constexpr const char* kNotReady = "the carousel has no cells before it is activated";

void VX_AnimationScrollBase::SetScrollPositionByIndex(int index) {
  if (!Assert(IsInitialized(), kNotReady)) return;
  StopEasing();
  at_ = held_ = float(index);
  speed_ = 0;  // a finger begins anew from there
  Show();
}
void VX_AnimationScrollBase::StartEasingFitToCellIndex(int index) {
  if (!Assert(IsInitialized(), kNotReady)) return;
  // Goes the short way round by choosing the turn nearest to the present aim: with 10 items and an
  // aim of 19, index 1 becomes 21.
  if (isLoop && Count()) index += Round(float(Aim() - index) / float(Count())) * Count();
  StartEasing(index);
}
void VX_AnimationScrollBase::Move(AnimationMoveDirection dir) {
  if (IsPossibleMove(dir)) StartEasing(GetMovingIndex(dir));
}
bool VX_AnimationScrollBase::IsPossibleMove(AnimationMoveDirection dir) const {
  const int to = GetMovingIndex(dir);
  // Beyond an end Reachable gives another index, so there is nothing to move to.
  return IsInitialized() && Reachable(to) == to;
}

void VX_AnimationScrollBase::StartEasing(int index) {
  StartEasing(index, easingTime, VX_TweenUtility::ConvertEaseFromLegacyEase(easeType));
}
void VX_AnimationScrollBase::StartEasing(int index, float seconds, Ease ease) {
  // Ends the movement before, with its event, ahead of the new start.
  StopEasing();
  aim_ = Reachable(index);
  easing_ = Animate(this, at_, float(aim_), seconds, ease);
  easing_.Then([this] { hasArrived_ = true; });
  OnEasingStart();
}
void VX_AnimationScrollBase::StopEasing() {
  // Cleared even if nothing moves, because a slide can be over before this time comes.
  restsUntil_.reset();
  // An arrival that LateUpdate has not reported yet is reported here, and its mark is cleared so
  // that it is not reported twice.
  if (easing_.IsOver() && !hasArrived_) return;
  easing_.Stop();
  hasArrived_ = false;
  OnEasingEnd();
}

// ---- under a finger

bool VX_AnimationScrollBase::TakesDrag(vec2 way) {
  Slip(way);
  if (!isDraggable || isHeld_ || !Count()) return false;
  const float along = std::abs(Along(way)), across = std::abs(way.x + way.y - Along(way));
  // A moving carousel can be caught with any drag. A resting one wants at least one unit along its
  // way, and at most 1.5 times as much across: 4 along and 6 across will do, 4 and 7 will not.
  return !easing_.IsOver() || (along >= 1 && along * 1.5f >= across);
}
void VX_AnimationScrollBase::OnDown(const Touch& touch) {
  if (easing_.IsOver() && touch.phase == Touch::Began) Press(touch);  // a touch during a movement only stops it
}
void VX_AnimationScrollBase::OnHold(const Touch&) { Hold(); }
void VX_AnimationScrollBase::OnBeginDrag(const Touch& touch) {
  Touch before = touch;
  // The finger is put where it was before this movement, so that the first OnDrag counts that
  // distance, too.
  before.position -= touch.moved;
  ForgetTap();
  StopEasing();
  finger_ = before.On(*Object());
  isHeld_ = true;
  held_ = at_;
  speed_ = 0;
}
void VX_AnimationScrollBase::OnDrag(const Touch& touch) {
  const vec2 finger = touch.On(*Object());
  const float way = Clamp(Along(finger - std::exchange(finger_, finger)), -dragDeltaLimit, dragDeltaLimit);
  if (!isDraggable) return;
  if (Pressed()) Pressed()->OnDragInCell(touch.moved);
  // The items follow the finger, so the position runs against it. At a dragPower of 1, a drag over
  // the whole area passes as many items as there are cells: with 5 cells on 500 units, 100 units
  // are one item.
  float step = -way / Along(Object()->Area().size) * float(cells_.size()) * dragPower;
  // Beyond an end the carousel follows the finger less and less, by one item at most.
  const float beyond = isLoop ? 0 : at_ - Clamp(at_, 0, float(Reachable(Count())));
  // Half an item beyond the end a step counts half, and at a whole item nothing is left of it. The
  // way back is not slowed.
  if (beyond * step > 0) step *= 1 - std::abs(beyond);
  at_ += step;
  if (!isLoop && isFixedMoveEndCell) at_ = Clamp(at_, 0, float(Reachable(Count())));
}
void VX_AnimationScrollBase::OnUp(const Touch& touch) { Release(touch); }
bool VX_AnimationScrollBase::OnScroll(vec2 steps) {
  const int items = Round(steps.x - steps.y);
  if (items && isDraggable) Move(items > 0 ? AnimationMoveDirection::Next : AnimationMoveDirection::Prev);
  return isDraggable;
}
// A flick keeps the carousel moving until it stops at an item.
void VX_AnimationScrollBase::OnEndDrag(const Touch&) {
  isHeld_ = false;
  const float speed = isSlideEnable ? speed_ : 0;
  if (easingType != ScrollEasingType::Speed) {
    // OutCubic starts at three times its average speed, so a third of speed * time lets the slide
    // begin as fast as the finger was: 6 items a second over 1 second lead 2 items on.
    float end = at_ + speed * slidingTime / 3;
    if (!isLoop) end = Clamp(end, 0, float(Reachable(Count())));
    aim_ = Round(end);
    // This slide may end between two items. With the type Time, LateUpdate later eases from there
    // to the nearest one.
    easing_ = Animate(this, at_, end, slidingTime, Ease::OutCubic);
    if (easingType == ScrollEasingType::Time) restsUntil_ = Now.time + easingStartTime;
    return;
  }
  const int to = Reachable(Round(at_ + speed * slidingTime / 3));
  // From 2.2 at speed 6 and a slidingTime of 1 the aim is 4.2, so item 4: the way of 1.8 takes 3 *
  // 1.8 / 6 = 0.9 seconds. If the rounding leads back against the flick, half the easingTime is
  // used.
  const float way = float(to) - at_;
  // Already there: an easing of no length still sends the usual events.
  if (!way) return StartEasing(to, 0, Ease::Linear);
  // The initial speed of OutCubic is three times its average speed.
  const float seconds = way * speed > 0 ? Clamp(3 * way / speed, easingTime / 2, slidingTime) : easingTime / 2;
  StartEasing(to, seconds, Ease::OutCubic);
}
}  // namespace VX
