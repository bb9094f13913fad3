// Carousels: a few cells on a path, with the current item in the middle. The path is an animation clip in the
// ClipPlayer of the original cell. The clip leads from one end through the middle to the other end, and hides the cell
// at both ends. A screen derives a class as for a list (scroll_view.h).
#pragma once

#include "engine/animator.h"
#include "engine/tween.h"
#include "engine/widget.h"
#include "game/ui/lists/scroll_view.h"

namespace VX {
enum class ScrollDirection { Horizontal, Vertical };
NAMES(ScrollDirection, Horizontal, Vertical)
enum class AnimationMoveDirection { Next, Prev };
NAMES(AnimationMoveDirection, Next, Prev)

class VX_AnimationScrollCell : public VX_ScrollViewCellBase {
 public:
  void SetAnimationTime(float share);  // share of the path; 0.5 is the middle

 private:
  Ref<ClipPlayer> path_;
};

class VX_AnimationScrollBase : public Widget, public VX_CellsTouchBase {
  FIELDS_OF(VX_AnimationScrollBase, Widget, cellCount, direction, isLoop, isFixedMoveEndCell, isOrderControl,
            isDraggable, dragPower, dragDeltaLimit, isSlideEnable, slidingTime, easingTime, easeType, easingType,
            easingStartTime, longPressJudgeSecondTime)

 public:
  int cellCount = 5;
  ScrollDirection direction = ScrollDirection::Horizontal;  // the direction in which it is dragged
  bool isFixedMoveEndCell = false;                          // cannot be dragged beyond the first and last item
  bool isOrderControl = false;                              // cells near the middle are drawn in front
  bool isDraggable = true;
  float dragPower = 1;         // at 1, a drag across the view moves it by all its cells
  float dragDeltaLimit = 100;  // units per frame
  bool isSlideEnable = true;   // a flick keeps it moving for at most `slidingTime`
  float slidingTime = 1.5f;
  float easingTime = 0.75f;  // seconds of the movement to the next item
  int easeType = 5;          // a number of VX_TweenUtility; 5 is slow at both ends
  // Speed: a flick ends at an item. Time: the carousel stops anywhere, and moves to the nearest item after
  // `easingStartTime` seconds. None: it stays there.
  ScrollEasingType easingType = ScrollEasingType::Speed;
  float easingStartTime = 1.49f;

  int CurrentCellIndex() const { return currentCellIndex_; }
  void SetScrollPositionByIndex(int index);               // without movement
  void StartEasingFitToCellIndex(int index);              // moves there, in a loop the shorter way
  void Move(AnimationMoveDirection dir);                  // moves by one item
  int GetMovingIndex(AnimationMoveDirection dir) const {  // of the item to which that leads
    return Aim() + (dir == AnimationMoveDirection::Next ? 1 : -1);
  }
  bool IsPossibleMove(AnimationMoveDirection dir) const;

  bool TakesDrag(vec2 way) override;
  void OnDown(const Touch& touch) override;
  void OnHold(const Touch& touch) override;
  void OnBeginDrag(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnUp(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;
  bool OnScroll(vec2 steps) override;
  void LateUpdate() override;

 protected:
  virtual void OnChangeCurrentIndex(int /*currentIndex*/) {}
  virtual void OnMovingScroll() {}  // called in every frame in which it has moved
  virtual void OnEasingStart() {}   // a movement to an item has started
  virtual void OnEasingEnd() {}     // that movement has ended or was stopped; comes after the last OnMovingScroll

  void Open(int index);
  void ReloadCell();
  float Position() const { return at_; }  // in items; it counts on beyond the ends of a loop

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

  float at_ = 0;
  float shown_ = 0;
  int currentCellIndex_ = 0;
  int aim_ = 0;
  Tween easing_;
  bool hasArrived_ = false;
  std::optional<double> restsUntil_;  // when it moves to the nearest item
  vec2 finger_{0};
  bool isHeld_ = false;
  float held_ = 0, speed_ = 0;  // position in the last frame of a drag, and speed in items per second
};

template <class Cell, class Data> class VX_AnimationScrollView : public DataCells<Cell, Data, VX_AnimationScrollBase> {
  static_assert(std::is_base_of_v<VX_AnimationScrollCell, Cell>);

 public:
  void Activate(std::vector<Data> originalDataList, int currentIndex = 0) {  // shows a sorted copy of the list
    this->SetData(std::move(originalDataList));
    this->Open(currentIndex);
  }
  void UpdateCellsData() { this->ResetDisplayingCellData(); }
};
}  // namespace VX
