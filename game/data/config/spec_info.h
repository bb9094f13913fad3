#pragma once

#include "engine/device.h"
#include "game/data/config/game_const.h"
#include "game/framework/words.h"

namespace Live::SpecInfo {
inline constexpr const char* assetKey = "common/csv/3dresource/spec.json";
// The quality level for a device, from a table that is downloaded. None before the download.
GameConst::DanceModeSpec GetSpec(const Device::Description& device = Device::Describe());
}  // namespace Live::SpecInfo
