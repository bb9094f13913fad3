// Actions of state machines for the screen on which stories are read.
#include "engine/machine.h"
#include "game/sound/sound_system.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/player/message_view.h"
#include "game/story/script/script_manager.h"

namespace Live {
ACTION(AdventureSkipAction) { AdventureManager::Instance()->Skip(); }
ACTION(PlayVoiceButtonAction) {
  const Ref<LiveSoundManager> sound = SoundSystem::Manager();
  sound->StopAllVoice();
  sound->PlayAdventureVoice(std::string(sound->LastPlayVoice));
}
ACTION(StopScriptAction) { ScriptManager::Instance()->StopScript(); }
}  // namespace Live
