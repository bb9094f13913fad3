// Applies the player's settings, and calculates values from them.
#pragma once

#include "game/data/settings/local_data_manager.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::SettingUtility {
inline SettingData& SaveData() { return LocalDataManager::Instance()->localData.settingData; }
void Save();  // only if a setting has changed

bool IsCalm();  // the player wants less movement
void SetCalm(bool isCalm);
void ApplySettingAll(bool isCallStartBefore);  // true: before the first scene, which turns the screen itself
void ApplySoundVolumeAll();                    // of the menus; a live reads its own volumes when it plays
inline void ApplyPushNotice() {}               // nothing to do: each notice asks for its setting when it is due
// The timing of notes and touches. During a test live it is the unsaved one of the settings screen.
int FlexibleRhythmTiming();
int FlexibleIconTiming();
// Downloads all files of the game that are missing, while the player can touch nothing. False: some could not be had.
void DownloadAllAsset(std::function<void(bool isComplete)> finished);
inline Task (*AllDownloadProcess)() = nullptr;  // installed by the start-up; throws an exception when it fails
// Prepares the test live with the player's first unit. False if there is no song or no unit for it.
bool PrepareTestPlay();

// The voice of buttons or notifications, as the settings name it: an idol, or the game itself.
enum class CharacterMessageType { SoundEffect, Notice };
std::string GetSelectedCharacterMessageText(int characterMessageId, CharacterMessageType type);
void LoadCharacterMessageImage(const Ref<VX::VX_ImageCustom>& image, int characterMessageId, CharacterMessageType type);

// The note speed in tenths, 10 to 100: that of the live play, else the common one, else that of the difficulty.
int GetDefaultNoteSpeed(DifficultyType difficulty);
int GetDefaultNoteSpeed(int livePlayId);
int GetSavedNoteSpeed(int livePlayId);
bool IsSavedNoteSpeed(int livePlayId);                         // false: it has no speed of its own
void SetNoteSpeedOfLivePlayId(int livePlayId, int noteSpeed);  // does not save
// These also save. One changes all difficulties of the song.
void SaveNoteSpeedOne(int livePlayId, int noteSpeed);
void ResetNoteSpeedOne(int livePlayId);
void SaveNoteSpeedCommon(int noteSpeed);  // of the songs without a speed of their own; SettingData::noSpeed: the usual
void SaveNoteSpeedAll(int noteSpeed);
void ResetNoteSpeedAll();
}  // namespace Live::SettingUtility
