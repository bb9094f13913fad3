// Cells that are reused. Lists, carousels and paged views show any number of items with only as many cells as are
// visible at once: when an item leaves the view, its cell shows the next item that enters.
#pragma once

#include "engine/event.h"
#include "engine/log.h"
#include "engine/touch.h"
#include "game/framework/words.h"

namespace VX {
// The base of all cells. A derived class holds the texts and pictures of the cell.
class VX_ScrollViewCellBase : public Component {
 public:
  int Index = -1;  // index of its item in the sorted list, or -1; in a looping view it counts on beyond both ends
  vec2 TouchPosOnCell{0};  // where the last touch began, relative to the upper left corner

  virtual vec2 Size() const { return Object()->size; }
  bool IsActiveCell() const { return isActiveCell_; }  // the cell shows an item
  virtual void SetActiveCell(bool isActive);           // hides the cell by its scale, so that its object stays active

  virtual void OnPressInCell(bool /*isPress*/) {}
  virtual void OnDragInCell(vec2 /*way*/) {}
  virtual void OnUpdateCell() {}  // the cell has received an item, or the same item again

 private:
  bool isActiveCell_ = true;
};

// The cells of a view. An item is always shown by the cell with its index modulo the number of cells.
class CellRing {
 public:
  virtual ~CellRing() = default;
  bool isLoop = false;  // the first item follows the last one; set it before Activate
  bool IsInitialized() const { return !cells_.empty(); }
  void ResetDisplayingCellData();  // redraws the visible cells after their items have changed

 protected:
  virtual int Count() const = 0;  // items
  virtual Ref<VX_ScrollViewCellBase> Original() const = 0;
  virtual void Place(VX_ScrollViewCellBase& /*cell*/) {}  // moves the cell to the place of its Index
  virtual void Fill(VX_ScrollViewCellBase& cell, int item) = 0;

  void MakeCells(int count, const Ref<GameObject>& parent);  // adds cells until there are `count`
  void HideCells();
  void ShowFrom(int index);  // shows this item and the following ones, one per cell
  const Ref<VX_ScrollViewCellBase>& CellFor(int index) const;
  Ref<VX_ScrollViewCellBase> ShownCell(int index) const;  // an empty Ref when the item is not in view
  int ItemOf(int index) const;                            // -1 when there is no such item
  static int Wrap(int index, int count);                  // into the range 0 to count - 1

  // These cast cells to the class of the original cell.
  template <class Cell> static Ref<Cell> CellAs(const Ref<VX_ScrollViewCellBase>& cell) {
    return static_cast<Cell*>(cell.Get());
  }
  template <class Cell> std::vector<Ref<Cell>> CellsAs() const {  // in the order of their items
    std::vector<Ref<Cell>> list;
    for (int i = 0; i < int(cells_.size()); ++i) list.push_back(CellAs<Cell>(CellFor(first_ + i)));
    return list;
  }

  std::vector<Ref<VX_ScrollViewCellBase>> cells_;
  int first_ = 0;  // index of the first visible item
};

// Recognises taps and long taps on the cells of a widget, which passes its touches on.
class VX_CellsTouchBase : public CellRing {
 public:
  float longPressJudgeSecondTime = 1;

 protected:
  enum class Tap { Begin, Normal, Long };
  virtual bool OnTap(Tap tap, VX_ScrollViewCellBase& cell) = 0;  // false when the tap has no listener

  void Press(const Touch& touch);
  void Hold();          // called in every frame
  void Slip(vec2 way);  // a finger that has moved by `way` may not tap any more
  void Release(const Touch& touch);
  void ForgetTap() { canTap_ = false; }
  bool IsLongTap() const { return isLongTap_; }  // true until the finger is lifted
  Ref<VX_ScrollViewCellBase> Pressed() const { return pressed_; }
  Ref<VX_ScrollViewCellBase> FindTouchedCell(const Touch& touch) const;

 private:
  Ref<VX_ScrollViewCellBase> pressed_;
  int pressedIndex_ = -1;
  int finger_ = -1;
  double since_ = 0;
  bool canTap_ = false, isLongTap_ = false;
};

// Connects a view with the cell class and the item class of a screen, which implements SetTheContents.
template <class Cell, class Data, class View> class DataCells : public View {
  FIELDS_OF(DataCells, View, cellBase_)

 public:
  Event<Ref<Cell>> NormalTapActionBegin, NormalTapAction, LongTapAction;

  Ref<Cell> CellBase() const { return cellBase_; }  // the original that all cells are copied from
  const std::vector<Data>& DataSortList() const { return dataSortList_; }  // the list that a cell's Index refers to
  std::vector<Ref<Cell>> CellList() const { return this->template CellsAs<Cell>(); }
  Ref<Cell> GetCellByIndex(int index) const {  // an empty Ref when it is not in view
    return this->template CellAs<Cell>(this->ShownCell(index));
  }
  const Data* GetDataByIndex(int index) const {  // null when there is no such item
    const int item = this->ItemOf(index);
    return item < 0 ? nullptr : &dataSortList_[size_t(item)];
  }
  const Data* GetDataByCell(const Ref<Cell>& cell) const {
    return cell && cell->IsActiveCell() ? GetDataByIndex(cell->Index) : nullptr;
  }
  void RefreshCellData() {  // sorts the items again and keeps the scroll position
    Sort();
    this->ReloadCell();
  }
  void Deactivate() {
    SetData({});
    this->Object()->SetActive(false);
  }

 protected:
  virtual void SetTheContents(Cell& cell, int index, const Data& data) = 0;
  virtual std::vector<Data> SortData(std::vector<Data> copy) { return copy; }
  virtual void OnSortData() {}

  void SetData(std::vector<Data> dataList) {
    dataOriginalList_ = std::move(dataList);
    Sort();
  }

 private:
  void Sort() {
    this->HideCells();
    this->ForgetTap();  // the cell under the finger may show another item now
    dataSortList_ = SortData(dataOriginalList_);
    OnSortData();
  }
  int Count() const final { return int(dataSortList_.size()); }
  void Fill(VX_ScrollViewCellBase& cell, int item) final {
    SetTheContents(static_cast<Cell&>(cell), item, dataSortList_[size_t(item)]);
    cell.OnUpdateCell();
  }
  Ref<VX_ScrollViewCellBase> Original() const final { return cellBase_; }
  bool OnTap(VX_CellsTouchBase::Tap tap, VX_ScrollViewCellBase& cell) final {
    using Tap = VX_CellsTouchBase::Tap;
    auto& action = tap == Tap::Begin ? NormalTapActionBegin : tap == Tap::Normal ? NormalTapAction : LongTapAction;
    const bool isHeard = action.HasListeners();
    action(static_cast<Cell*>(&cell));
    return isHeard;
  }

  Ref<Cell> cellBase_;
  std::vector<Data> dataOriginalList_, dataSortList_;
};
}  // namespace VX
