/*
 * Turns two of the player's settings into calls to the engine, one for the sides of the device
 * that may be up and one for the quality level.
 */
#include "game/data/settings/screen_utility.h"

#include "engine/camera.h"
#include "engine/device.h"

namespace Live::Utility {
void ScreenUtility::SetOrientation(SettingConst::ScreenOrientation screenOrientation) {
  using enum SettingConst::ScreenOrientation;
  // Auto allows both sides, and each fixed choice rules out only the opposite one.
  Device::AllowSidesUp(screenOrientation != LeftSideToTop, screenOrientation != RightSideToTop);
}
}  // namespace Live::Utility

void Live::SettingUtility::ApplyQualityLevelBySpec(GameConst::DanceModeSpec spec) {
  using enum GameConst::DanceModeSpec;
  SetQuality(spec == Low3D ? 1 : spec == Middle3D ? 2 : spec == High3D ? 3 : 0);
}
