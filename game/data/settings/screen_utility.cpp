#include "game/data/settings/screen_utility.h"

#include "engine/device.h"

namespace Live::Utility {
void ScreenUtility::SetOrientation(SettingConst::ScreenOrientation screenOrientation) {
  using enum SettingConst::ScreenOrientation;
  Device::AllowSidesUp(screenOrientation != LeftSideToTop, screenOrientation != RightSideToTop);
}
}  // namespace Live::Utility
