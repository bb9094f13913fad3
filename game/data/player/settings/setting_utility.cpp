#include "game/data/player/settings/setting_utility.h"

#include <algorithm>

#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/songs.h"
#include "game/data/master/tables/cards.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/in_game_live_parameter.h"
#include "game/data/session/player_data.h"
#include "game/data/session/screen_data.h"
#include "game/data/settings/screen_utility.h"
#include "game/sound/sound_system.h"
#include "game/ui/effects/calm.h"
#include "game/ui/popup/modal_manager.h"

namespace Live::SettingUtility {
using namespace SettingConst;

void Save() { LocalDataManager::Instance()->Save(); }

void ApplySoundVolumeAll() {
  const SettingData& settings = SaveData();
  const auto apply = [](SoundType type, bool isMuted, int volume) {
    SoundSystem::Manager()->ChangeVolume(type, isMuted ? 0 : volume, MaxSystemVolume);
  };
  apply(SoundType::Bgm, settings.isMuteSystemBgmVolume, settings.systemBgmVolume);
  apply(SoundType::Se, settings.isMuteSystemSeVolume, settings.systemSeVolume);
  apply(SoundType::Voice, settings.isMuteSystemVoiceVolume, settings.systemVoiceVolume);
}

static constexpr std::string_view kCalm = "Calm";
bool IsCalm() { return LocalDataManager::Instance()->FlagSaveManager().IsFlag(kCalm, {1}); }
void SetCalm(bool isCalm) {
  LocalDataManager::Instance()->FlagSaveManager().FlagChange(isCalm, kCalm, {1});
  Ui::isCalm = isCalm;
}
void ApplySettingAll(bool isCallStartBefore) {
  if (!isCallStartBefore) Utility::ScreenUtility::SetOrientation(SaveData().screenOrientation);
  DataManager::Instance()->ApplyDanceModeSpec();
  Ui::isCalm = IsCalm();
  ApplySoundVolumeAll();
  ApplyPushNotice();
}

static Task DownloadAll(std::function<void(bool)> finished) {
  bool isComplete = false;
  try {
    const Blocked blocked(VX::ModalType::Download);
    if (!AllDownloadProcess) Fail("nobody can do it");
    co_await AllDownloadProcess();
    isComplete = true;
  } catch (...) {
    LogException("the download of all files");
  }
  finished(isComplete);
}
void DownloadAllAsset(std::function<void(bool)> finished) {
  VX::VX_UI_ModalManager::Instance()->StartTask(DownloadAll(std::move(finished)));
}

// ---- timing

static const SettingData& Flexible() {
  if (!DataManager::Exist()) return LocalDataManager::Settings();
  const auto& held = Session<std::optional<TmpHoldSettingData>>();
  return held ? held->SaveData : LocalDataManager::Settings();
}
int FlexibleRhythmTiming() { return Flexible().rhythmTiming; }
int FlexibleIconTiming() { return Flexible().iconTiming; }

bool PrepareTestPlay() {
  const auto* song = MasterDataDatabase::FetchOne<&MasterLivePlay::Difficulty>(int(DifficultyType::Tutorial));
  const auto& units = Player().UnitList;
  if (!Assert(song && !units.empty(), "[ExecuteTestPlay] not found music")) return false;
  const auto& cards = MasterDataDatabase::FetchAll<MasterCard>();
  const auto leader = std::ranges::find_if(cards, [](const MasterCard& card) { return card.LeaderSkillId > 0; });
  InGameLiveParameter& live = Session<InGameLiveParameter>();
  live.SetMusicDataByMasterLivePlay(*song);
  live.InGameType = InGameType::TestLive;
  live.SetUnitData(units.front().UnitNo);
  live.GuestData = {.GuestKey = "999999999",
                    .Name = "dummy",
                    .Level = 1,
                    .TitleId = 1,
                    .CenterCardId = leader == cards.end() ? 0 : leader->CardId,
                    .CenterCardLevel = 1,
                    .CenterCardSkillLevel = 1,
                    .CenterCardLimitBreak = 1};
  return true;
}

std::string GetSelectedCharacterMessageText(int characterMessageId, CharacterMessageType type) {
  if (!characterMessageId) return TextOf(type == CharacterMessageType::SoundEffect ? "WRD80001191" : "WRD80001190");
  const MasterCharacterMessage* row = MasterCharacterMessageUtility::FetchOne(characterMessageId);
  const MasterCharacter* speaker = row ? MasterCharacterUtility::FetchMasterCharacter(row->CharacterId) : nullptr;
  return speaker ? speaker->Name() : "";
}

void LoadCharacterMessageImage(const Ref<VX::VX_ImageCustom>& image, int characterMessageId,
                               CharacterMessageType type) {
  using enum ImageUtility::ImageType;
  if (!characterMessageId)
    return ImageUtility::LoadAsset(image, type == CharacterMessageType::SoundEffect ? sys_sound_sql : sys_noti_sql,
                                   {1});
  if (const MasterCharacterMessage* row = MasterCharacterMessageUtility::FetchOne(characterMessageId))
    ImageUtility::LoadAsset(image, chr_sqm, {row->CharacterId, 1});
}

// ---- note speed

static int ClampSpeed(int speed) { return Clamp(speed, MinNoteSpeed, MaxNoteSpeed); }
static auto OwnSpeed(auto& settings, int livePlayId) {
  return std::ranges::find(settings.noteSpeedAdjust, livePlayId, &NoteSpeedData::livePlayId);
}
// All difficulties of the song of this one.
static std::vector<int> SameSong(int livePlayId) {
  std::vector<int> ids;
  if (const MasterLivePlay* live = MasterLivePlayUtility::FetchMasterLivePlay(livePlayId))
    for (const MasterLivePlay* same : MasterLivePlayUtility::FetchAllSameMusicId(live->MusicId))
      ids.push_back(same->LivePlayId);
  return ids;
}
void SetNoteSpeedOfLivePlayId(int livePlayId, int noteSpeed) {
  SettingData& settings = SaveData();
  if (const auto own = OwnSpeed(settings, livePlayId); own != settings.noteSpeedAdjust.end())
    own->noteSpeed = ClampSpeed(noteSpeed);
  else settings.noteSpeedAdjust.push_back({livePlayId, ClampSpeed(noteSpeed)});
}

int GetDefaultNoteSpeed(DifficultyType difficulty) {
  switch (difficulty) {
    case DifficultyType::NONE: return MinNoteSpeed;
    case DifficultyType::Expert: return 90;
    default: return 80;
  }
}
int GetDefaultNoteSpeed(int livePlayId) {
  const auto* live = MasterDataDatabase::FetchOne<&MasterLivePlay::LivePlayId>(livePlayId);
  return GetDefaultNoteSpeed(live ? DifficultyType(live->Difficulty) : DifficultyType::Normal);
}
bool IsSavedNoteSpeed(int livePlayId) { return OwnSpeed(SaveData(), livePlayId) != SaveData().noteSpeedAdjust.end(); }
int GetSavedNoteSpeed(int livePlayId) {
  const SettingData& settings = LocalDataManager::Settings();
  if (const auto own = OwnSpeed(settings, livePlayId); own != settings.noteSpeedAdjust.end())
    return ClampSpeed(own->noteSpeed);
  return settings.allCommonNoteSpeed != SettingData::noSpeed ? ClampSpeed(settings.allCommonNoteSpeed)
                                                             : GetDefaultNoteSpeed(livePlayId);
}

void SaveNoteSpeedOne(int livePlayId, int noteSpeed) {
  for (const int id : SameSong(livePlayId)) SetNoteSpeedOfLivePlayId(id, noteSpeed);
  Save();
}
void ResetNoteSpeedOne(int livePlayId) {
  for (const int id : SameSong(livePlayId)) SetNoteSpeedOfLivePlayId(id, GetDefaultNoteSpeed(id));
  Save();
}
void SaveNoteSpeedCommon(int noteSpeed) {
  SaveData().Set(&SettingData::allCommonNoteSpeed, noteSpeed);
  Save();
}
void SaveNoteSpeedAll(int noteSpeed) {
  SettingData& settings = SaveData();
  for (NoteSpeedData& own : settings.noteSpeedAdjust) own.noteSpeed = noteSpeed;
  settings.allCommonNoteSpeed = noteSpeed;
  Save();
}
void ResetNoteSpeedAll() {
  SettingData& settings = SaveData();
  settings.noteSpeedAdjust.clear();
  settings.allCommonNoteSpeed = SettingData::noSpeed;
  Save();
}
}  // namespace Live::SettingUtility
