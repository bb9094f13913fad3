// Views whose cells are drawn by state machines. They show rows of named values; the machine of a cell hears when the
// cell has got a row, draws it, and lowers the row's waitUpdate.
#pragma once

#include "game/ui/common_data.h"
#include "game/ui/lists/animation_scroll_view.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/lists/slide_view.h"

namespace VX {
using CommonRow = std::shared_ptr<CommonData>;

// What machines know of a cell, whatever the view.
class VX_FsmCell {
 public:
  virtual ~VX_FsmCell() = default;
  const CommonRow& InData() const { return inData_; }  // none: it shows no row
  void SetUpData(CommonRow inData);
  void UpdateCell();  // has the row drawn anew
  Event<> Updated;

 private:
  CommonRow inData_;
};

class VX_FsmScrollViewCell : public VX_ScrollViewCellBase, public VX_FsmCell {};
class VX_FsmAnimationScrollCell : public VX_AnimationScrollCell, public VX_FsmCell {};
class VX_FsmSlideViewCell : public VX_SlideViewContentsBase, public VX_FsmCell {};

class VX_FsmScrollView : public VX_ScrollViewBase<VX_FsmScrollViewCell, CommonRow> {
  FIELDS_OF(VX_FsmScrollView, VX_ScrollViewBase)

 public:
  Event<> Activated;  // it has got other rows
  void Activate(std::vector<CommonRow> dataList, int currentNoGroup = 0, bool isEndFit = false);

 protected:
  void SetTheContents(VX_FsmScrollViewCell& cell, int index, const CommonRow& data) override;
};

class VX_FsmAnimationScrollView : public VX_AnimationScrollView<VX_FsmAnimationScrollCell, CommonRow> {
  FIELDS_OF(VX_FsmAnimationScrollView, VX_AnimationScrollView)

 protected:
  void SetTheContents(VX_FsmAnimationScrollCell& cell, int index, const CommonRow& data) override;
};

class VX_FsmSlideView : public VX_SlideViewDataLayout<VX_FsmSlideViewCell, CommonRow> {
  FIELDS_OF(VX_FsmSlideView, VX_SlideViewDataLayout)

 protected:
  void SetUpContents(VX_FsmSlideViewCell& contents, const CommonRow& data) override;
};
}  // namespace VX
