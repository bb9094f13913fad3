// The sounds of this game: whose voice says what, how loud a live is, and which part of a song is played for a taste.
#pragma once

#include "game/sound/sound_const.h"
#include "game/sound/sound_manager.h"

namespace Live {
// What comes with a spoken line.
struct Speech {
  Ref<Thing> asking = nullptr;
  std::function<void()> finished = nullptr;
  float volume = 1;
  bool isSaved = false;  // as LastPlayVoice
};

// How loud a live is, and who speaks for buttons, follows the player's settings as they are when something is played.
class LiveSoundManager final : public SoundManager {
 public:
  enum class CardVoiceType {
    Home1,
    Home2,
    Home3,
    Home4,
    Home5,
    Profile,
    LiveStart,
    LiveEnd,
    Skill,
    Gacha,
  };
  enum class LoginBonusType { Start, End };
  enum class TitleCallType { Title, Start };
  enum class DecideType { None = -1, Decision = 0, Cancel = 2 };

  bool isMusicVideo = false;                // has volumes of its own
  bool IsOnApplicationMethodEnable = true;  // false: the sounds go on in the background
  std::string LastPlayVoice;                // that was to be remembered

  void ChangeVolume(SoundType type, float volume);
  void ChangeVolume(SoundType type, int step, int maximum);

  // Music.
  void PlayAdventureBgm(int musicId, float volume = 1, float fadeInTime = 0, float seekTime = 0);
  void PlayDance(const std::string& musicResource, float seekTime = 0);  // of a live: at once, and alone
  void PlayTempoBgm(float volume = 1);
  void PlaySampleBgm(int musicId, float volume = 1, float fadeInTime = 0);  // its best part, again and again
  void SetEnableLoopSampleBgm(bool isEnabled) { isLoopSampleBgm_ = isEnabled; }
  void ReplayLastBgm();  // of a story or for a taste

  // Effects.
  void PlayCommonSe(int category, int index, bool isLowLatency = false, float volume = 1);
  void StopCommonSe(int category, int index);
  void PlayInGameCommonSe(SEConst se, bool isVoiceEnabled);
  using FixedSoundType = FixedSoundConst::FixedSoundType;
  Ref<SoundSourceCue> PlayFixedSE(FixedSoundType type, bool isLowLatency = false, float volume = 1);
  Ref<SoundSourceCue> PlayInGameFixedSE(FixedSoundType type, bool isLowLatency = true);  // none: the player wants none
  Ref<SoundSourceCue> PlayCallVoice(const std::string& name);                            // of the audience

  // Voices. All but the last two take the place of the one that speaks; `finished` is called once, also when there is
  // nothing to say. A live in which nobody is to be heard keeps the pauses that they would fill.
  void PlaySystemCharacterVoice(int characterId, int voiceType, int index, Speech speech = {});
  void PlayInGameSystemCharacterVoice(int characterId, int voiceType, int index, Speech speech = {});
  void PlayCardVoice(int voiceId, CardVoiceType type, Speech speech = {});
  void PlayInGameCardVoice(int voiceId, CardVoiceType type, Speech speech = {});
  void PlayLoginBonusVoice(int useLogin, int characterId, LoginBonusType type, Speech speech = {});
  void PlayCostumeVoice(int characterId, int costumeId, Speech speech = {});
  void PlayTitleCallVoice(int characterId, TitleCallType type, Speech speech = {});
  void PlayDecideVoice(int characterId, DecideType type, Speech speech = {});
  void PlayAdventureVoice(const std::string& name);
  Ref<SoundSourceCue> PlayInGameVoice(const std::string& name);
  // Their subtitles.
  static std::string GetSystemVoiceMessage(int characterId, int voiceType, int index);
  static std::string GetCardVoiceMessage(int voiceId, CardVoiceType type);
  static std::string GetLoginBonusVoiceMessage(int useLogin, int characterId, LoginBonusType type);

  // Fetches what these cards say, if it is not there.
  Task CheckCardVoiceDownload(std::vector<int> cardIds, std::function<void()> complete = nullptr);

  void OnApplicationPause(bool isPaused) override;

 private:
  void Speak(const std::string& name, Speech speech);
  bool SpeakInsteadOfSe(int category, int index);
  float InGameVoiceVolume() const;  // 0: silent
  Task LoopSample(Ref<SoundSourceCue> source, float from, float until);

  bool isLoopSampleBgm_ = true;
  std::function<void()> lastBgm_;
};
}  // namespace Live
