// Actions for sounds.
#include "engine/machine.h"
#include "game/sound/sound_components.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
class LIVE_Sound_Action_Play : public Action {
  FIELDS_OF(LIVE_Sound_Action_Play, Action, live_Sound)
  OwnerObject live_Sound;

  After OnEnter() override {
    if (const auto sound = live_Sound.Get<Live_Sound>()) sound->Play();
    return Finished;
  }
};
REGISTER(LIVE_Sound_Action_Play)

class LIVE_Sound_Action_PlaySE : public Action {
  FIELDS_OF(LIVE_Sound_Action_PlaySE, Action, category, index)
  In<int> category, index;

  After OnEnter() override {
    SoundUtility::PlaySe(*category, *index);
    return Finished;
  }
};
REGISTER(LIVE_Sound_Action_PlaySE)

class LIVE_Sound_Action_PlayBGM : public Action {
  FIELDS_OF(LIVE_Sound_Action_PlayBGM, Action, id)
  In<int> id;

  After OnEnter() override {
    SoundSystem::Manager()->PlayAdventureBgm(*id);
    return Finished;
  }
};
REGISTER(LIVE_Sound_Action_PlayBGM)

class LIVE_Sound_Action_PlaySE_Const : public Action {
  FIELDS_OF(LIVE_Sound_Action_PlaySE_Const, Action, seConst)
  In<SEConst> seConst;

  After OnEnter() override {
    SoundUtility::PlaySe(*seConst);
    return Finished;
  }
};
REGISTER(LIVE_Sound_Action_PlaySE_Const)

class LIVE_Sound_Action_ChangeVolume : public Action {
  FIELDS_OF(LIVE_Sound_Action_ChangeVolume, Action, _soundType, _currentVolume, _maxVolume, _isMuteVolume)
  In<SoundType> _soundType;
  In<int> _currentVolume, _maxVolume;
  In<bool> _isMuteVolume;

  After OnEnter() override {
    SoundSystem::Manager()->ChangeVolume(*_soundType, *_isMuteVolume ? 0 : *_currentVolume, *_maxVolume);
    return Finished;
  }
};
REGISTER(LIVE_Sound_Action_ChangeVolume)

class LIVE_Sound_Action_ReplayBeforeBgm : public Action {
  After OnEnter() override {
    SoundSystem::Manager()->ReplayLastBgm();
    return Finished;
  }
};
REGISTER(LIVE_Sound_Action_ReplayBeforeBgm)
}  // namespace Live
