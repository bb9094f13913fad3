#pragma once

#include "game/data/config/game_const.h"

namespace Live::SpecInfo {
// What this device can show by the table of devices, which is downloaded. None: it is not there yet.
GameConst::DanceModeSpec GetSpec();
}  // namespace Live::SpecInfo
