// Plays the sounds of buttons and windows: SoundUtility::PlaySe(SEConst::Decision);
#pragma once

#include <utility>

#include "game/sound/sound_const.h"

namespace Live::SoundUtility {
void PlaySe(SEConst se);
void PlaySe(int category, int index);
std::pair<int, int> SeInfo(SEConst se);           // category and index: "se_001_002" has 1 and 2
float ConvertVolume01(int current, int maximum);  // converts the steps of a setting to 0 to 1
}  // namespace Live::SoundUtility
