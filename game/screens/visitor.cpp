#include "game/screens/visitor.h"

#include "game/sound/sound_system.h"

namespace Live {
void LetSpeak(Ref<Component> asking, const MasterCard& card, LiveSoundManager::CardVoiceType type) {
  const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
  asking->StartTask(sounds->CheckCardVoiceDownload(
      {card.CardId}, [=, voice = card.VoiceId] { sounds->PlayCardVoice(voice, type, {.asking = asking}); }));
}
}  // namespace Live
