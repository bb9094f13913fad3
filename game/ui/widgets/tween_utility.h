// Converts the easing numbers, 0 to 32, that the documents of carousels store.
#pragma once

#include "engine/tween.h"
#include "game/framework/words.h"

namespace VX::VX_TweenUtility {
Ease ConvertEaseFromLegacyEase(int legacy);
}  // namespace VX::VX_TweenUtility
