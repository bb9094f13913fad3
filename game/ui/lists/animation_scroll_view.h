// Carousels: a few cells on a path, with one item in the middle. The path is a clip on the cell that is copied: its
// ClipPlayer shows it from one end, through the middle, to the other, and at both ends the clip hides the cell. Derive
// it like a list (scroll_view.h).
#pragma once

#include "engine/animator.h"
#include "engine/tween.h"
#include "game/ui/lists/cells.h"

namespace VX {
enum class ScrollDirection { Horizontal, Vertical };
NAMES(ScrollDirection, Horizontal, Vertical)
enum class AnimationMoveDirection { Next, Prev };
NAMES(AnimationMoveDirection, Next, Prev)

class VX_AnimationScrollCell : public VX_ScrollViewCellBase {
 public:
  void SetAnimationTime(float share);  // of the path: 0.5 is its middle

 private:
  Ref<ClipPlayer> path_;
};

class VX_AnimationScrollBase : public Widget, public VX_CellsTouchBase {
  FIELDS_OF(VX_AnimationScrollBase, Widget, cellCount, direction, isLoop, isFixedMoveEndCell, isOrderControll,
            isDraggable, dragPower, dragDeltaLimit, isSlideEnable, slidingTime, easingTime, easeType,
            longPressJudgeSecondTime)

 public:
  int cellCount = 5;
  ScrollDirection direction = ScrollDirection::Horizontal;  // in which a finger moves it
  bool isFixedMoveEndCell = false;                          // stops hard at both ends
  bool isOrderControll = false;                             // the nearer to the middle, the further in front
  bool isDraggable = true;
  float dragPower = 1;         // at 1, a finger that crosses the view moves it by all its cells
  float dragDeltaLimit = 100;  // units in a frame
  bool isSlideEnable = true;   // a flick carries it on, for so long at most
  float slidingTime = 1.5f;
  float easingTime = 0.75f;  // to the next item
  int easeType = 5;          // a number of VX_TweenUtility: slow at both ends

  int CurrentCellIndex() const { return currentCellIndex_; }
  void SetScrollPositionByIndex(int index);   // jumps
  void StartEasingFitToCellIndex(int index);  // moves, the short way round
  void Move(AnimationMoveDirection dir);      // by one item
  bool IsPossibleMove(AnimationMoveDirection dir) const;

  bool TakesDrag(vec2 way) override;
  void OnDown(const Touch& touch) override;
  void OnHold(const Touch& touch) override;
  void OnBeginDrag(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnUp(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;
  void LateUpdate() override;

 protected:
  virtual void OnChangeCurrentIndex(int /*currentIndex*/) {}
  virtual void OnMovingScroll() {}  // in every frame in which it has moved
  virtual void OnEasingStart() {}   // it moves by itself, and comes to rest on an item
  virtual void OnEasingEnd() {}     // it has, or was stopped; behind the last OnMovingScroll

  void Open(int index);
  void ReloadCell();

 private:
  void Place(VX_ScrollViewCellBase& cell) final;
  void Show();
  void SortCells();
  float Along(vec2 v) const { return direction == ScrollDirection::Vertical ? v.y : v.x; }
  int Reachable(int index) const { return isLoop ? index : Clamp(index, 0, std::max(Count() - 1, 0)); }
  int Aim() const { return easing_.IsOver() ? currentCellIndex_ : aim_; }
  void StartEasing(int index);
  void StartEasing(int index, float seconds, Ease ease);
  void StopEasing();

  float at_ = 0;  // the item in the middle, and parts of one; it counts on beyond the ends of a loop
  float shown_ = 0;
  int currentCellIndex_ = 0;
  int aim_ = 0;
  Tween easing_;
  bool hasArrived_ = false;
  vec2 finger_{0};
  bool isHeld_ = false;
  float held_ = 0, speed_ = 0;  // where it was in the last frame under a finger, and items a second
};

template <class Cell, class Data> class VX_AnimationScrollView : public DataCells<Cell, Data, VX_AnimationScrollBase> {
  static_assert(std::is_base_of_v<VX_AnimationScrollCell, Cell>);

 public:
  void Activate(std::vector<Data> originalDataList, int currentIndex = 0) {  // shows a sorted copy
    this->SetData(std::move(originalDataList));
    this->Open(currentIndex);
  }
  void UpdateCellsData() { this->ResetDisplayingCellData(); }
};
}  // namespace VX
