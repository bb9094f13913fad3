#pragma once

#include "engine/tween.h"
#include "game/framework/words.h"

namespace VX::VX_TweenUtility {
// Documents of carousels store these numbers, 0 to 32.
Ease ConvertEaseFromLegacyEase(int legacy);
}  // namespace VX::VX_TweenUtility
