// The game's own sounds: voices of characters, volumes of a live, previews of songs.
#pragma once

#include "game/data/session/in_game_data.h"
#include "game/sound/sound_const.h"
#include "game/sound/sound_manager.h"

namespace Live {
// Options for a spoken line.
struct Speech {
  Ref<Thing> owner = nullptr;
  std::function<void()> finished = nullptr;
  float volume = 1;
  bool isSaved = false;   // stores the cue in LastPlayVoice
  bool isInLive = false;  // `volume` is a setting for lives
};

// The player's settings decide on the volumes of a live and on voices for buttons. They are read when a sound starts.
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

  bool isMusicVideo = false;  // music videos have their own volume settings
  std::string LastPlayVoice;  // the last voice that was played with isSaved

  void ChangeVolume(SoundType type, float volume);
  void ChangeVolume(SoundType type, int step, int maximum);

  // Music.
  void PlayAdventureBgm(int musicId, float volume = 1, float fadeInTime = 0, float seekTime = 0);
  // The song of a live starts at once and stops all other music.
  void PlayDance(const std::string& musicResource, float seekTime = 0);
  void ApplyDanceVolume() { SetVolumeBgm(DanceVolume()); }  // after a change of the settings during a live
  void PlayTempoBgm(float volume = 1);
  void PlaySampleBgm(int musicId, float volume = 1, float fadeInTime = 0);       // the preview of a song, in a loop
  void SetEnableLoopSampleBgm(bool isEnabled) { isLoopSampleBgm_ = isEnabled; }  // false: previews go on to the end
  static std::string GetBgmNameByMusicId(int musicId);                           // empty for an unknown song
  void ReplayLastBgm();                                                          // the last music of a story or preview

  // Effects.
  void PlayCommonSe(int category, int index, bool isLowLatency = false, float volume = 1);
  void StopCommonSe(int category, int index);
  void PlayInGameCommonSe(SEConst se, bool isVoiceEnabled);
  using FixedSoundType = FixedSoundConst::FixedSoundType;
  Ref<SoundSourceCue> PlayInGameFixedSE(FixedSoundType type, bool isLowLatency = true);
  // The sounds of notes are silent when the player has switched them off.
  Ref<SoundSourceCue> PlayNoteSE(FixedSoundType type, bool isLowLatency = true);
  // A hit, from the set of sounds that the player has chosen or from another one. A miss is silent.
  enum class TimingResultSoundSet { Default, Another_A, Another_B };  // Default: the one that the player has chosen
  Ref<SoundSourceCue> PlayTapSE(InGame::TimingResultType result, bool isFever = false,
                                TimingResultSoundSet set = TimingResultSoundSet::Default);
  Ref<SoundSourceCue> PlayInGameSe(const std::string& name, float volume = 1, bool isLoop = false,
                                   float fadeInTime = 0);
  Ref<SoundSourceCue> PlayCallVoice(const std::string& name);  // of the audience, with the volume of interludes

  // Voices. Those with a `speech` stop the voice that is playing. Its `finished` is called once, also when there is no
  // such line. Muted voices of a live are played silently, so that `finished` comes at the same time.
  void PlaySystemCharacterVoice(int characterId, int voiceType, int index, Speech speech = {});
  void PlayInGameSystemCharacterVoice(int characterId, int voiceType, int index, Speech speech = {});
  void PlayCardVoice(int voiceId, CardVoiceType type, Speech speech = {});
  void PlayInGameCardVoice(int voiceId, CardVoiceType type, Speech speech = {});
  void PlayLoginBonusVoice(int useLogin, int characterId, LoginBonusType type, Speech speech = {});
  void PlayCostumeVoice(int characterId, int costumeId, Speech speech = {});
  void PlayTitleCallVoice(int characterId, TitleCallType type, Speech speech = {});
  void PlayDecideVoice(int characterId, DecideType type, Speech speech = {});
  void PlayAdventureVoice(const std::string& name);
  void PlaySystemVoice(int characterIndex, int index);
  void PlayMainScenarioVoice(int story, int part, int line, float volume = 1);
  void PlaySubScenarioVoice(int story, int part, int line, float volume = 1);
  void PlayCharacterScenarioVoice(int story, int part, int line, float volume = 1);
  Ref<SoundSourceCue> PlayInGameVoice(const std::string& name);
  // The subtitles of these voices.
  static std::string GetSystemVoiceMessage(int characterId, int voiceType, int index);
  static std::string GetCardVoiceMessage(int voiceId, CardVoiceType type);
  static std::string GetLoginBonusVoiceMessage(int useLogin, int characterId, LoginBonusType type);

  // Downloads the voices of these cards, if they are missing or damaged.
  Task CheckCardVoiceDownload(std::vector<int> cardIds, std::function<void()> complete = nullptr);

  void OnApplicationPause(bool isPaused) override { Sleep(isPaused); }

 private:
  void Speak(const std::string& name, Speech speech);
  bool SpeakInsteadOfSe(int category, int index);
  Ref<SoundSourceCue> PlayEffect(const std::string& name, bool isLowLatency);
  float DanceVolume() const;
  float InGameVoiceVolume() const;  // 0 when voices are muted
  Task LoopSample(Ref<SoundSourceCue> source, float from, float until);

  std::function<void()> lastBgm_;
  bool isLoopSampleBgm_ = true;
};
}  // namespace Live
