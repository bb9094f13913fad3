#include "game/ui/popup/fsm_popup.h"

namespace VX {
REGISTER(VX_FsmPopup)
}
