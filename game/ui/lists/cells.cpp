#include "game/ui/lists/cells.h"

namespace VX {
void VX_ScrollViewCellBase::SetActiveCell(bool isActive) {
  isActiveCell_ = isActive;
  Object()->localScale = vec3(isActive ? 1 : 0);
}

// ---- the ring

int CellRing::Wrap(int index, int count) { return count ? (index % count + count) % count : 0; }

// Also hides the original, which would look like an item without values.
void CellRing::MakeCells(int count, const Ref<GameObject>& parent) {
  const Ref<VX_ScrollViewCellBase> original = Original();
  if (original && original->Object()->GetScene()) original->Object()->SetActive(false);
  if (count <= int(cells_.size())) return;
  HideCells();  // the cell of each item changes with the number of cells
  if (!original) Fail("cellBase is null.");
  while (int(cells_.size()) < count) {
    const Ref<VX_ScrollViewCellBase> cell = Copy(original, parent);
    cell->Object()->SetActive(true);
    cell->SetActiveCell(false);
    cells_.push_back(cell);
  }
}
void CellRing::HideCells() {
  for (const Ref<VX_ScrollViewCellBase>& cell : cells_) {
    cell->Index = -1;
    cell->SetActiveCell(false);
  }
}

const Ref<VX_ScrollViewCellBase>& CellRing::CellFor(int index) const {
  return cells_[size_t(Wrap(index, int(cells_.size())))];
}
int CellRing::ItemOf(int index) const {
  if (isLoop && Count()) return Wrap(index, Count());
  return index >= 0 && index < Count() ? index : -1;
}
Ref<VX_ScrollViewCellBase> CellRing::ShownCell(int index) const {
  for (const Ref<VX_ScrollViewCellBase>& cell : cells_)
    if (cell->IsActiveCell() && ItemOf(cell->Index) == ItemOf(index)) return cell;
  return nullptr;
}

void CellRing::ShowFrom(int index) {
  first_ = index;
  for (const int end = index + int(cells_.size()); index < end; ++index) {
    VX_ScrollViewCellBase& cell = *CellFor(index);
    const int item = ItemOf(index);
    if (cell.IsActiveCell() ? cell.Index == index && item >= 0 : item < 0) continue;
    cell.Index = item < 0 ? -1 : index;
    cell.SetActiveCell(item >= 0);
    if (item < 0) continue;
    Place(cell);
    Fill(cell, item);
  }
}
void CellRing::ResetDisplayingCellData() {
  for (const Ref<VX_ScrollViewCellBase>& cell : cells_)
    if (cell->IsActiveCell()) Fill(*cell, ItemOf(cell->Index));
}

// ---- the finger

// Where cells overlap, the cell in front is touched.
Ref<VX_ScrollViewCellBase> VX_CellsTouchBase::FindTouchedCell(const Touch& touch) const {
  Ref<VX_ScrollViewCellBase> found;
  for (const Ref<VX_ScrollViewCellBase>& cell : cells_) {
    const GameObject& object = *cell->Object();
    if (!cell->IsActiveCell() || !object.Area().Contains(touch.On(object))) continue;
    if (!found || object.SiblingIndex() > found->Object()->SiblingIndex()) found = cell;
  }
  return found;
}

void VX_CellsTouchBase::Press(const Touch& touch) {
  if (pressed_) return;  // another finger presses a cell
  pressed_ = FindTouchedCell(touch);
  if (!pressed_) return;
  pressedIndex_ = pressed_->Index;
  finger_ = touch.finger;
  since_ = Now.time;
  const Rect area = pressed_->Object()->Area();
  pressed_->TouchPosOnCell = touch.On(*pressed_->Object()) - vec2(area.min.x, area.Max().y);
  pressed_->OnPressInCell(true);
  OnTap(Tap::Begin, *pressed_);
  canTap_ = true;
}
void VX_CellsTouchBase::Hold() {
  if (!pressed_ || !canTap_ || Now.time - since_ < longPressJudgeSecondTime) return;
  canTap_ = false;
  isLongTap_ = OnTap(Tap::Long, *pressed_);
}
void VX_CellsTouchBase::Slip(vec2 way) {
  if (way.x * way.x + way.y * way.y >= 1) ForgetTap();
}
void VX_CellsTouchBase::Release(const Touch& touch) {
  if (touch.finger != finger_) return;
  const Ref<VX_ScrollViewCellBase> cell = std::exchange(pressed_, nullptr);
  const bool isTap = std::exchange(canTap_, false) && touch.phase != Touch::Canceled;
  isLongTap_ = false;
  finger_ = -1;
  if (!cell) return;
  cell->OnPressInCell(false);
  if (isTap && cell->Index == pressedIndex_)
    OnTap(Tap::Normal, *cell);  // a cell that shows another item by now is not tapped
}
}  // namespace VX
