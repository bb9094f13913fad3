#include "game/app/flow/figures/navigate_character_manager.h"

#include "game/app/flow/game_manager.h"
#include "game/sound/sound_system.h"

namespace Live {
REGISTER(NavigateCharacterManager)

void NavigateCharacterManager::Change(int character, int voiceType, int index) {
  characterId = character;
  messageType = voiceType;
  messageIndex = index;
  Refresh();
}
void NavigateCharacterManager::Refresh() {
  if (!characterId) return;
  const bool speaks = messageType != 0;
  speaker_->Say(characterId,
                speaks ? LiveSoundManager::GetSystemVoiceMessage(characterId, messageType, messageIndex) : "");
  speaking_.Stop();
  if (speaks) speaking_ = StartTask(Speak());
}
// The player hears her when he sees her.
Task NavigateCharacterManager::Speak() {
  co_await Until([] { return !GameManager::Instance()->IsChanging(); });
  SoundSystem::Manager()->PlaySystemCharacterVoice(characterId, messageType, messageIndex, {.owner = this});
}
}  // namespace Live
