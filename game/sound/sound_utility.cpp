#include "game/sound/sound_utility.h"

#include <algorithm>

#include "game/sound/sound_system.h"

namespace Live::SoundUtility {
std::pair<int, int> SeInfo(SEConst se) {
  // The indices of the last two are swapped.
  if (se == SEConst::MissionClear) return {1, 9};
  if (se == SEConst::ErrorPop) return {1, 10};
  return {1, int(se)};
}
void PlaySe(SEConst se) {
  const auto [category, index] = SeInfo(se);
  if (se != SEConst::NONE) PlaySe(category, index);
}
void PlaySe(int category, int index) {
  if (const auto manager = SoundSystem::Manager()) manager->PlayCommonSe(category, index);
}
float ConvertVolume01(int current, int maximum) {
  return maximum < 1 ? 0 : std::clamp(float(current) / float(maximum), 0.0f, 1.0f);
}
}  // namespace Live::SoundUtility
