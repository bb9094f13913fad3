#pragma once

#include "game/data/settings/setting_data.h"

namespace Live::Utility::ScreenUtility {
// The game is always wider than high; the player chooses which side of the phone is up, or turns it as he likes.
void SetOrientation(SettingConst::ScreenOrientation screenOrientation);
}  // namespace Live::Utility::ScreenUtility
namespace Live::SettingUtility {
void ApplyQualityLevelBySpec(GameConst::DanceModeSpec spec);  // how costly the renderer's pictures are
}
