// Few cells for many items. Lists, carousels and paged views show any number of items with as many cells as are seen at
// once: the cell of an item that leaves shows the next one that comes, and all others are left alone.
#pragma once

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace VX {
// Derive it with the texts and pictures that stand on your cell.
class VX_ScrollViewCellBase : public Component {
 public:
  int Index = -1;  // of its item in the sorted list; -1: none. In a carousel that loops it counts on beyond both ends
  vec2 TouchPosOnCell{0};  // where a finger came down on it, from its upper left corner

  virtual vec2 Size() const { return Object()->size; }
  bool IsActiveCell() const { return isActiveCell_; }  // it shows an item
  virtual void SetActiveCell(bool isActive);           // hidden by its scale, so that its object stays awake

  virtual void OnPressInCell(bool /*isPress*/) {}
  virtual void OnDragInCell(vec2 /*way*/) {}
  virtual void OnUpdateCell() {}  // it has got its item, or the same one again

 private:
  bool isActiveCell_ = true;
};

// The cells of a view, as a ring.
class CellRing {
 public:
  virtual ~CellRing() = default;
  bool isLoop = false;  // behind the last item comes the first; set it before they are shown
  bool IsInitialized() const { return !cells_.empty(); }
  void ResetDisplayingCellData();  // shows the same items again, after they have changed

 protected:
  virtual int Count() const = 0;  // items
  virtual Ref<VX_ScrollViewCellBase> Original() const = 0;
  virtual void Place(VX_ScrollViewCellBase& /*cell*/) {}  // where the item of its Index lies
  virtual void Fill(VX_ScrollViewCellBase& cell, int item) = 0;

  void MakeCells(int count, const Ref<GameObject>& parent);  // or as many as are missing
  void HideCells();
  void ShowFrom(int index);  // that item and those behind it, one for each cell
  const Ref<VX_ScrollViewCellBase>& CellFor(int index) const;
  Ref<VX_ScrollViewCellBase> ShownCell(int index) const;  // none: that item is not in view
  int ItemOf(int index) const;                            // -1: there is none
  static int Wrap(int index, int count);                  // into 0 to count - 1

  // Seen as what they are copies of.
  template <class Cell> static Ref<Cell> CellAs(const Ref<VX_ScrollViewCellBase>& cell) {
    return static_cast<Cell*>(cell.Get());
  }
  template <class Cell> std::vector<Ref<Cell>> CellsAs() const {  // in the order of their items
    std::vector<Ref<Cell>> list;
    for (int i = 0; i < int(cells_.size()); ++i) list.push_back(CellAs<Cell>(CellFor(first_ + i)));
    return list;
  }

  std::vector<Ref<VX_ScrollViewCellBase>> cells_;
  int first_ = 0;  // index of the first one
};

// A finger on the cells of a widget, which hands on what happens to it.
class VX_CellsTouchBase : public CellRing {
 public:
  float longPressJudgeSecondTime = 1;

 protected:
  enum class Tap { Begin, Normal, Long };
  virtual bool OnTap(Tap tap, VX_ScrollViewCellBase& cell) = 0;  // false: nobody listens

  void Press(const Touch& touch);
  void Hold();          // in every frame
  void Slip(vec2 way);  // as Widget::TakesDrag has it: who goes so far does not tap
  void Release(const Touch& touch);
  void ForgetTap() { canTap_ = false; }
  bool IsLongTap() const { return isLongTap_; }  // until the finger is lifted
  Ref<VX_ScrollViewCellBase> Pressed() const { return pressed_; }

 private:
  Ref<VX_ScrollViewCellBase> FindTouchedCell(const Touch& touch) const;
  Ref<VX_ScrollViewCellBase> pressed_;
  int pressedIndex_ = -1;
  int finger_ = -1;
  double since_ = 0;
  bool canTap_ = false, isLongTap_ = false;
};

// What a screen writes for its view: a cell, an item, and how one shows the other.
template <class Cell, class Data, class View> class DataCells : public View {
  FIELDS_OF(DataCells, View, cellBase)

 public:
  Event<Ref<Cell>> NormalTapActionBegin, NormalTapAction, LongTapAction;

  Ref<Cell> CellBase() const { return cellBase; }                          // all cells are its copies
  const std::vector<Data>& DataSortList() const { return dataSortList_; }  // a cell's Index counts in it
  std::vector<Ref<Cell>> CellList() const { return this->template CellsAs<Cell>(); }
  Ref<Cell> GetCellByIndex(int index) const {  // none: not in view
    return this->template CellAs<Cell>(this->ShownCell(index));
  }
  const Data* GetDataByIndex(int index) const {  // none: there is no such item
    const int item = this->ItemOf(index);
    return item < 0 ? nullptr : &dataSortList_[size_t(item)];
  }
  const Data* GetDataByCell(const Ref<Cell>& cell) const {
    return cell && cell->IsActiveCell() ? GetDataByIndex(cell->Index) : nullptr;
  }
  void RefreshCellData() {  // sorts the items again, and stays where it is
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
    this->ForgetTap();  // another item may come to where the finger is
    dataSortList_ = SortData(dataOriginalList_);
    OnSortData();
  }
  int Count() const final { return int(dataSortList_.size()); }
  void Fill(VX_ScrollViewCellBase& cell, int item) final {
    SetTheContents(static_cast<Cell&>(cell), item, dataSortList_[size_t(item)]);
    cell.OnUpdateCell();
  }
  Ref<VX_ScrollViewCellBase> Original() const final { return cellBase; }
  bool OnTap(VX_CellsTouchBase::Tap tap, VX_ScrollViewCellBase& cell) final {
    using Tap = VX_CellsTouchBase::Tap;
    auto& action = tap == Tap::Begin ? NormalTapActionBegin : tap == Tap::Normal ? NormalTapAction : LongTapAction;
    const bool isHeard = action.HasListeners();
    action(static_cast<Cell*>(&cell));
    return isHeard;
  }

  Ref<Cell> cellBase;
  std::vector<Data> dataOriginalList_, dataSortList_;
};
}  // namespace VX
