// Lets the player hear a volume that he has changed: a piece of a song, an idol's line, a hit, or a call of the
// audience.
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/settings/local_data_manager.h"
#include "game/sound/sound_info.h"
#include "game/sound/sound_system.h"

namespace Live {
class VolumeSamples : public Component {
  FIELDS_OF(VolumeSamples, Component, place)

 public:
  enum class Place { Menu, Live, Video };
  Place place = Place::Menu;  // whose volumes these are

  void Start() override { LocalDataManager::Instance()->onSavedEvent.Add(this, &VolumeSamples::OnSaved); }
  void OnEnable() override { heard_ = Volumes(); }
  void OnDisable() override {
    const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
    if (!sounds || !std::exchange(isSinging_, false)) return;
    sounds->isMusicVideo = false;
    sounds->StopBgmAll();
    sounds->ReplayLastBgm();
  }

 private:
  struct Levels {
    int music = 0, voices = 0, effects = 0, calls = 0;  // -1: muted
  };
  Levels Volumes() const {
    const SettingData& all = LocalDataManager::Settings();
    const auto level = [](bool isMuted, int volume) { return isMuted ? -1 : volume; };
    switch (place) {
      case Place::Live:
        return {level(all.isMuteLiveBgmVolume, all.liveBgmVolume),
                level(all.isMuteLiveVoiceVolume, all.liveVoiceVolume), level(all.isMuteLiveSeVolume, all.liveSeVolume),
                level(all.isMuteLiveInterludeVolume, all.liveInterludeVolume)};
      case Place::Video:
        return {level(all.isMuteMvBgmVolume, all.mvBgmVolume), level(all.isMuteMvVoiceVolume, all.mvVoiceVolume)};
      default:  // music is playing, and the sliders have a sound themselves
        return {.voices = level(all.isMuteSystemVoiceVolume, all.systemVoiceVolume)};
    }
  }
  void OnSaved() {
    if (!Object()->IsActiveInHierarchy()) return;
    const Levels before = std::exchange(heard_, Volumes());
    const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
    sounds->isMusicVideo = place == Place::Video;
    if (heard_.music != before.music) Sing();
    if (heard_.voices != before.voices) Speak();
    if (heard_.effects != before.effects && !sounds->PlayTapSE(InGame::TimingResultType::Perfect))
      sounds->PlayInGameFixedSE(FixedSoundConst::FixedSoundType::SE_COMBO);  // notes are silent
    if (heard_.calls != before.calls) sounds->PlayCallVoice(FixedSoundConst::CALL_42);
    if (!isSinging_) sounds->isMusicVideo = false;
  }
  void Sing() {
    const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
    if (isSinging_ && sounds->GetStatusBgm() != SoundSource::Ended) return sounds->ApplyDanceVolume();
    for (const MasterMusic& song : MasterDataDatabase::FetchAll<MasterMusic>()) {
      const SoundInfo* const info = SoundInfo::GetInfo("dance_" + song.MusicResource);
      if (!info || !SoundManager::IsOnDevice(info->cuesheet)) continue;
      isSinging_ = true;
      return sounds->PlayDance(song.MusicResource, float(song.PreviewStartTime) / 1000);
    }
  }
  void Speak() const {
    const MasterCard* const card = PlayerDataUtility::GetFavoriteUnitMainCardMaster();
    if (!card) return;
    const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
    using enum LiveSoundManager::CardVoiceType;
    if (place == Place::Menu) sounds->PlayCardVoice(card->VoiceId, Home1);
    else sounds->PlayInGameCardVoice(card->VoiceId, LiveStart);
  }

  Levels heard_;
  bool isSinging_ = false;
};
NAMES(VolumeSamples::Place, Menu, Live, Video)
REGISTER(VolumeSamples)
}  // namespace Live
