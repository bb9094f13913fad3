// The cell of a carousel whose contents a state machine draws. The view's own code gives it the item.
#pragma once

#include "engine/machine.h"
#include "game/ui/lists/animation_scroll_view.h"

namespace Live {
class LIVE_FsmAnimationScrollCellBase : public VX::VX_AnimationScrollCell {
  FIELDS_OF(LIVE_FsmAnimationScrollCellBase, VX_AnimationScrollCell, cellFsm, onUpdateCell)

 public:
  Ref<Machine> cellFsm;
  Id onUpdateCell = "LIVE/ScrollCell/UpdateCellParts";  // the event that it receives for each new item
  void OnUpdateCell() override;
};
}  // namespace Live
