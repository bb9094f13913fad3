#include "game/ui/lists/slide_view.h"

#include <cmath>

namespace VX {
// ---- pages

void VX_SlideViewBase::Open(int index) {
  if (!contentsParent) Fail("Not Set slideContantsParent!");
  if (!base_) base_ = contentsParent->localPosition;
  MakeCells((drawContentsNum | 1) + 2, contentsParent);  // one more page on each side
  HideCells();
  SetIndex(index);
}
vec2 VX_SlideViewBase::PageSize() const {
  return static_cast<const VX_SlideViewContentsBase&>(*cells_.front()).ContentsSize();
}
void VX_SlideViewBase::Place(VX_ScrollViewCellBase& page) {
  const vec2 way = float(page.Index) * PageSize();
  page.Object()->localPosition = slideType == SlideType::Vertical ? vec3(0, -way.y, 0) : vec3(way.x, 0, 0);
}
void VX_SlideViewBase::Show() {
  for (const Ref<VX_ScrollViewCellBase>& page : cells_)
    if (page->IsActiveCell()) Place(*page);  // the window may have another shape
  ShowFrom(Round(at_) - int(cells_.size()) / 2);
  const vec2 way = at_ * PageSize();
  contentsParent->localPosition = *base_ + (slideType == SlideType::Vertical ? vec3(0, way.y, 0) : vec3(-way.x, 0, 0));
}
void VX_SlideViewBase::LateUpdate() {
  if (!IsInitialized()) return MakeCells(0, nullptr);
  Show();
}

// ---- from page to page

void VX_SlideViewBase::Focus(int index) {
  currentIndex_ = index;
  if (scrollBar) {
    scrollBar->Object()->SetActive(Count() > 1);
    scrollBar->IconCountMax = Count();
    scrollBar->value = Count() > 1 ? float(Wrap(index, Count())) / float(Count() - 1) : 0;
  }
  OnFocused(index);
}
void VX_SlideViewBase::SetIndex(int index) {
  if (!Assert(IsInitialized(), "there are no pages yet")) return;
  Halt();
  at_ = grip_ = float(index);
  dragged_ = 0;  // a finger begins anew from there
  Show();
  Focus(index);
}

int VX_SlideViewBase::TargetOf(SlideMove move) const {
  return currentIndex_ + (move == SlideMove::After ? 1 : move == SlideMove::Previous ? -1 : 0);
}
bool VX_SlideViewBase::IsSlideEnable(SlideMove move) const {
  return move != SlideMove::Stay && ItemOf(TargetOf(move)) >= 0;
}
void VX_SlideViewBase::IfPossibleSlide(SlideMove move) {
  if (isHeld_ || !IsSlideEnable(move)) return;
  const int target = TargetOf(move);
  OnSlide(move, target);
  Focus(target);
}
void VX_SlideViewBase::SlideTo(int index) {
  if (isLoop && Count()) index += Round(float(currentIndex_ - index) / float(Count())) * Count();
  if (isHeld_ || index == currentIndex_ || ItemOf(index) < 0) return;
  OnSlide(index > currentIndex_ ? SlideMove::After : SlideMove::Previous, index);
  Focus(index);
}
void VX_SlideViewBase::OnSlide(SlideMove move, int targetIndex) {
  GoTo(targetIndex);
  Slid(move, targetIndex);
}
void VX_SlideViewBase::GoTo(int index) {
  Halt();
  OnSlideStart();
  slide_ = Animate(this, at_, float(index), HotfixDurationTime());
  slide_.Then([this] { OnSlideEnd(); });
}
void VX_SlideViewBase::Halt() {
  if (slide_.IsOver()) return;
  slide_.Stop();
  OnSlideEnd();
}

// ---- under a finger

bool VX_SlideViewBase::TakesDrag(vec2 way) {
  if (isHeld_ || !Count()) return false;
  const float along = std::abs(Along(way)), across = std::abs(slideType == SlideType::Vertical ? way.x : way.y);
  return !slide_.IsOver() || (along >= 1 && along > across);
}
void VX_SlideViewBase::OnBeginDrag(const Touch& touch) {
  Touch before = touch;
  before.position -= touch.moved;
  Halt();
  isHeld_ = true;
  finger_ = Along(before.On(*Object()));
  grip_ = at_;
  dragged_ = 0;
}
void VX_SlideViewBase::OnDrag(const Touch& touch) {
  const float finger = Along(touch.On(*Object()));
  dragged_ += finger - std::exchange(finger_, finger);
  at_ = grip_ - dragged_ / std::abs(Along(PageSize()));
  const float end = Clamp(at_, 0, float(Count() - 1));
  if (!isLoop) at_ = end + (at_ - end) / 3;  // the end of the list resists
}
void VX_SlideViewBase::OnEndDrag(const Touch& touch) {
  isHeld_ = false;
  const bool isEnough = std::abs(dragged_) >= std::abs(Along(moveDistance)) && touch.phase != Touch::Canceled;
  const SlideMove move = !isEnough ? SlideMove::Stay : dragged_ > 0 ? SlideMove::Previous : SlideMove::After;
  if (IsSlideEnable(move)) IfPossibleSlide(move);
  else GoTo(currentIndex_);
}
bool VX_SlideViewBase::OnScroll(vec2 steps) {
  const int pages = Round(steps.x - steps.y);
  if (pages > 0) SlideAfter();
  if (pages < 0) SlidePrevious();
  return true;
}
}  // namespace VX
