// The player's settings, which are saved on the device. Members are read directly and written with Set:
//
//   SettingData& settings = LocalDataManager::Instance()->localData.settingData;
//   settings.Set(&SettingData::liveBgmVolume, 8);  // within the bounds of that setting
#pragma once

#include <climits>

#include "game/data/settings/region_const.h"
#include "game/framework/local_save_manager.h"

namespace Live {
namespace SettingConst {
inline constexpr int MinSystemVolume = 0, MaxSystemVolume = 10;
inline constexpr int MinLiveVolume = 0, MaxLiveVolume = 10;
inline constexpr int MinMvVolume = 0, MaxMvVolume = 10;
inline constexpr int MinRhythmTiming = -30, MaxRhythmTiming = 30;
inline constexpr int MinIconTiming = -30, MaxIconTiming = 30;
inline constexpr int MinLiveSceneBrightness = 0, MaxLiveSceneBrightness = 100;
inline constexpr int MinNoteSpeed = 10, MaxNoteSpeed = 100, TutorialNoteSpeed = 80;  // tenths
inline constexpr int DistanceNoteSpeed = 1;                                          // one press of a button

enum class ScreenOrientation { Auto, RightSideToTop, LeftSideToTop };
NAMES(ScreenOrientation, Auto, RightSideToTop, LeftSideToTop)
enum class ImageQuality { Low, Medium, High };
NAMES(ImageQuality, Low, Medium, High)
enum class RhythmIconType { Type01, Type02 };
NAMES(RhythmIconType, Type01, Type02)
enum class RhythmIconSize { Small, Medium, Large };
NAMES(RhythmIconSize, Small, Medium, Large)
enum class MvFrameRateLevel { Fps60, Fps30 };
NAMES(MvFrameRateLevel, Fps60, Fps30)
}  // namespace SettingConst

// The note speed of one live play.
struct NoteSpeedData {
  int livePlayId = 0;
  int noteSpeed = 0;
  FIELDS(NoteSpeedData, livePlayId, noteSpeed)
};

struct SettingData : VX::LocalSaveData {
  // Settings of the menus. Volumes have ten steps.
  int systemBgmVolume = 5, systemSeVolume = 5, systemVoiceVolume = 5;
  bool isMuteSystemBgmVolume = false, isMuteSystemSeVolume = false, isMuteSystemVoiceVolume = false;
  SettingConst::ScreenOrientation screenOrientation = SettingConst::ScreenOrientation::Auto;
  bool isVoiceDownload = true;
  int soundEffectId = 0;  // the MasterCharacterMessage whose voice replaces button sounds; 0: none
  bool isNoticeStaminaRecovered = true, isNoticeOther = true;
  int noticeMemberId = 0;  // the MasterCharacterMessage of the stamina notification
  GameConst::Language language = RegionConst::DefaultLanguage;

  // Settings of a live.
  bool isLiveCutin = true, isLiveInterlude = true;
  int rhythmTiming = 0;  // frames by which notes are delayed
  int iconTiming = 0;    // frames by which touches are expected earlier
  SettingConst::RhythmIconSize liveRhythmIconSize = SettingConst::RhythmIconSize::Medium;
  bool isEnableBackKeyLivePause = true;
  int liveBgmVolume = 7, liveSeVolume = 7, liveVoiceVolume = 7, liveInterludeVolume = 7;
  bool isMuteLiveBgmVolume = false, isMuteLiveSeVolume = false, isMuteLiveVoiceVolume = false;
  bool isMuteLiveInterludeVolume = false;
  int liveSeTypeId = 0;  // the MasterLivePlaySe; 0: the first one
  GameConst::DanceModeSpec livePerformanceLevel = GameConst::DanceModeSpec::None;  // none: not chosen yet
  int liveSceneBrightness = 100;
  bool isLiveFeverPerformance = true;
  bool isLiveTapSound = true;

  // Settings of a music video.
  bool isMvLyric = true, isMvFeverPerformance = true, isMvAppealPerformance = true;
  bool isMvOtherPerformance = true;  // misses
  SettingConst::MvFrameRateLevel mvFrameRate = SettingConst::MvFrameRateLevel::Fps60;
  int mvBgmVolume = 7, mvVoiceVolume = 7;
  bool isMuteMvBgmVolume = false, isMuteMvVoiceVolume = false;
  GameConst::DanceModeSpec mvPerformanceLevel = GameConst::DanceModeSpec::Middle3D;

  // SettingUtility::GetSavedNoteSpeed combines these two.
  static constexpr int noSpeed = INT_MIN;
  int allCommonNoteSpeed = noSpeed;
  std::vector<NoteSpeedData> noteSpeedAdjust;

  FIELDS_OF(SettingData, VX::LocalSaveData, systemBgmVolume, systemSeVolume, systemVoiceVolume, isMuteSystemBgmVolume,
            isMuteSystemSeVolume, isMuteSystemVoiceVolume, screenOrientation, isVoiceDownload, soundEffectId,
            isNoticeStaminaRecovered, isNoticeOther, noticeMemberId, language, isLiveCutin, isLiveInterlude,
            rhythmTiming, iconTiming, liveRhythmIconSize, isEnableBackKeyLivePause, liveBgmVolume, liveSeVolume,
            liveVoiceVolume, liveInterludeVolume, isMuteLiveBgmVolume, isMuteLiveSeVolume, isMuteLiveVoiceVolume,
            isMuteLiveInterludeVolume, liveSeTypeId, livePerformanceLevel, liveSceneBrightness, isLiveFeverPerformance,
            isLiveTapSound, isMvLyric, isMvFeverPerformance, isMvAppealPerformance, isMvOtherPerformance, mvFrameRate,
            mvBgmVolume, mvVoiceVolume, isMuteMvBgmVolume, isMuteMvVoiceVolume, mvPerformanceLevel, allCommonNoteSpeed,
            noteSpeedAdjust)

  // Limits the value to the bounds of the setting.
  template <class T> void Set(T SettingData::*setting, std::type_identity_t<T> value) {
    if constexpr (std::is_same_v<T, int>) value = CheckClamp(setting, value);
    this->*setting = value;
  }
  void KeepWithinBounds();  // corrects values that another version of the game has saved

 private:
  static int CheckClamp(int SettingData::*setting, int value);
};
}  // namespace Live
