// The popups that exist, for those who ask in every frame whether one is shown.
#pragma once

#include "engine/ref_list.h"
#include "game/ui/popup/popup_base.h"

namespace VX {
RefList<VX_UI_PopupBase>& AllPopups();
inline bool IsSeen(const VX_UI_PopupBase& popup) {
  return popup.IsPopupActive() && popup.Object()->IsActiveInHierarchy();
}
}  // namespace VX
