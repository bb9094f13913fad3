#pragma once

#include "engine/device.h"
#include "game/data/config/game_const.h"
#include "game/framework/words.h"

namespace Live::SpecInfo {
inline constexpr const char* assetKey = "common/csv/3dresource/spec.json";
// The quality level for a device, from a table that is downloaded. None before the download.
GameConst::DanceModeSpec GetSpec(const Device::Description& device = Device::Describe());

enum class ExistType { None, Exist, NoExist };
inline ExistType Exist = ExistType::None;  // whether the last GetSpec has found the device in the table
inline const char* ExistString() {
  return Exist == ExistType::None ? "None:" : Exist == ExistType::Exist ? "有:" : "無:";
}
}  // namespace Live::SpecInfo
