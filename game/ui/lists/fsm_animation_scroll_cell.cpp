#include "game/ui/lists/fsm_animation_scroll_cell.h"

#include "game/ui/core_logic.h"

namespace Live {
REGISTER(LIVE_FsmAnimationScrollCellBase)

void LIVE_FsmAnimationScrollCellBase::OnUpdateCell() {
  Base::OnUpdateCell();
  if (cellFsm) VX::CoreLogic::BroadcastEventToTarget(cellFsm, onUpdateCell);
}
}  // namespace Live
