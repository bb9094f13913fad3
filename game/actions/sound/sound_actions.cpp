// Sounds.
#include "engine/machine.h"
#include "game/sound/sound_components.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
ACTION(LIVE_Sound_Action_Play, OwnerObject live_Sound) {
  if (const auto sound = live_Sound.Get<Live_Sound>()) sound->Play();
}
ACTION(LIVE_Sound_Action_PlaySE, int category, int index) { SoundUtility::PlaySe(category, index); }
ACTION(LIVE_Sound_Action_PlaySE_Const, SEConst seConst) { SoundUtility::PlaySe(seConst); }
ACTION(LIVE_Sound_Action_PlayBGM, int id) { SoundSystem::Manager()->PlayAdventureBgm(id); }
ACTION(LIVE_Sound_Action_ReplayBeforeBgm) { SoundSystem::Manager()->ReplayLastBgm(); }
ACTION(LIVE_Sound_Action_ChangeVolume, SoundType _soundType, int _currentVolume, int _maxVolume, bool _isMuteVolume) {
  SoundSystem::Manager()->ChangeVolume(_soundType, _isMuteVolume ? 0 : _currentVolume, _maxVolume);
}
}  // namespace Live
