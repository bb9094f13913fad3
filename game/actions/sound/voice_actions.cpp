// Machines let the idols speak. Without an event for the end of a line, an action finishes at once.
#include "engine/machine.h"
#include "game/data/session/login_answers.h"
#include "game/data/session/screen_data.h"
#include "game/sound/sound_system.h"

namespace Live {
using Sounds = LiveSoundManager;
NAMES(LiveSoundManager::CardVoiceType, Home1, Home2, Home3, Home4, Home5, Profile, LiveStart, LiveEnd, Skill, Gacha)
NAMES(LiveSoundManager::LoginBonusType, Start, End)
NAMES(LiveSoundManager::TitleCallType, Title, Start)
NAMES(LiveSoundManager::DecideType, None, Decision, Cancel)

// An action that plays a line with `call`.
#define VOICE_ACTION(Name, call, ...)                                                             \
  STAYING_ACTION(Name, __VA_ARGS__, EventName playVoiceCompleteEvent) {                           \
    const bool waits = playVoiceCompleteEvent != EventName();                                     \
    Speech speech;                                                                                \
    if (waits) speech = {.owner = this, .finished = [=, this] { Send(playVoiceCompleteEvent); }}; \
    SoundSystem::Manager()->call;                                                                 \
    if (!waits) Finish();                                                                         \
  }

VOICE_ACTION(PlayCardVoiceAction, PlayCardVoice(voiceId, cardVoiceType, speech), int voiceId,
             Sounds::CardVoiceType cardVoiceType)
VOICE_ACTION(PlaySystemVoiceAction, PlaySystemCharacterVoice(characterId, voiceType, index, speech), int characterId,
             int voiceType, int index)
VOICE_ACTION(PlayLoginBonusVoiceAction,
             PlayLoginBonusVoice(int(loginBonusType), characterId, loginBonusSoundType, speech), int characterId,
             LoginBonusType loginBonusType, Sounds::LoginBonusType loginBonusSoundType)
VOICE_ACTION(PlayTitleCallVoiceAction, PlayTitleCallVoice(characterId, titleCallType, speech), int characterId,
             Sounds::TitleCallType titleCallType)
VOICE_ACTION(PlayCostumeVoiceAction, PlayCostumeVoice(characterId, costumeId, speech), int characterId, int costumeId)
VOICE_ACTION(PlayDecideVoiceAction, PlayDecideVoice(characterId, decideType, speech), int characterId,
             Sounds::DecideType decideType)

// ---- subtitles

ACTION(GetCardVoiceAction, int voiceId, Sounds::CardVoiceType cardVoiceType, std::string& voiceMessage) {
  voiceMessage = Sounds::GetCardVoiceMessage(voiceId, cardVoiceType);
}
ACTION(GetSystemVoiceAction, int characterId, int voiceType, int index, std::string& voiceMessage) {
  voiceMessage = Sounds::GetSystemVoiceMessage(characterId, voiceType, index);
}
ACTION(GetLoginBonusVoiceAction, int characterId, LoginBonusType loginBonusType,
       Sounds::LoginBonusType loginBonusSoundType, std::string& voiceMessage) {
  voiceMessage = Sounds::GetLoginBonusVoiceMessage(int(loginBonusType), characterId, loginBonusSoundType);
}

ACTION(StopAllVoiceAction) { SoundSystem::Manager()->StopAllVoice(); }
STAYING_ACTION(CheckDownloadVoiceAction, int cardId) {
  StartTask(SoundSystem::Manager()->CheckCardVoiceDownload({cardId}, [this] { Finish(); }));
}
STAYING_ACTION(CheckDownloadVoiceMultipleAction, const std::vector<int>& cardIdArray) {
  StartTask(SoundSystem::Manager()->CheckCardVoiceDownload(cardIdArray, [this] { Finish(); }));
}
}  // namespace Live
