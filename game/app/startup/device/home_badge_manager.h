// Machines that show what waits for the player hear that it has changed.
#pragma once

#include "game/ui/core_logic.h"

namespace Live::HomeBadgeManager {
inline void SendEventUpdateBadge() { VX::CoreLogic::BroadcastEvent("LIVE/UpdateBadge"); }
}  // namespace Live::HomeBadgeManager
