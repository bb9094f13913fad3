#pragma once

#include "engine/device.h"
#include "game/data/config/game_const.h"
#include "game/framework/words.h"

namespace Live::SpecInfo {
inline constexpr const char* assetKey = "common/csv/3dresource/spec.json";
// What this device can show by the table of devices, which is downloaded. None: it is not there yet.
GameConst::DanceModeSpec GetSpec(const Device::Description& device = Device::Describe());
}  // namespace Live::SpecInfo
