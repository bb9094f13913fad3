#include "game/ui/lists/fsm_views.h"

namespace VX {
REGISTER(VX_FsmScrollViewCell)
REGISTER(VX_FsmAnimationScrollCell)
REGISTER(VX_FsmSlideViewCell)
REGISTER(VX_FsmScrollView)
REGISTER(VX_FsmAnimationScrollView)
REGISTER(VX_FsmSlideView)

void VX_FsmCell::SetUpData(CommonRow inData) {
  inData_ = std::move(inData);
  UpdateCell();
}
void VX_FsmCell::UpdateCell() {
  if (!inData_) return;
  inData_->waitUpdate = true;  // a machine that starts later finds it
  Updated();
}

CommonRow VX_FsmView::FindRow(int dataIndex) const {
  for (const CommonRow& row : Rows())
    if (row && row->dataIndex == dataIndex) return row;
  return nullptr;
}

void VX_FsmScrollView::Activate(std::vector<CommonRow> dataList, int currentNoGroup, bool isEndFit) {
  Base::Activate(std::move(dataList), currentNoGroup, isEndFit);
  Activated();
}
void VX_FsmScrollView::Activate(std::vector<CommonRow> dataList, vec2 targetPosition, bool isEndFit) {
  Base::Activate(std::move(dataList), targetPosition, isEndFit);
  Activated();
}
void VX_FsmScrollView::Refill(std::vector<CommonRow> dataList) {
  Base::Refill(std::move(dataList));
  Activated();
}
void VX_FsmScrollView::SetTheContents(VX_FsmScrollViewCell& cell, int, const CommonRow& data) { cell.SetUpData(data); }
void VX_FsmAnimationScrollView::SetTheContents(VX_FsmAnimationScrollCell& cell, int, const CommonRow& data) {
  cell.SetUpData(data);
}
int VX_FsmAnimationScrollView::CurrentRow() const {
  return DataSortList().empty() ? 0 : Wrap(CurrentCellIndex(), int(DataSortList().size()));
}
void VX_FsmSlideView::SetUpContents(VX_FsmSlideViewCell& contents, const CommonRow& data) { contents.SetUpData(data); }
}  // namespace VX
