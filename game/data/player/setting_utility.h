// What follows from the player's settings.
#pragma once

#include "game/data/settings/local_data_manager.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::SettingUtility {
inline SettingData& SaveData() { return LocalDataManager::Instance()->localData.settingData; }
void Save();  // if something has changed

void ApplySettingAll(bool isCallStartBefore);  // true: before the first scene, which turns the screen itself
void ApplySoundVolumeAll();                    // of the menus; a live reads its own volumes when it plays
// The timing of notes and fingers. While it is tried out in a live, it is that of the settings screen.
int FlexibleRhythmTiming();
int FlexibleIconTiming();
// Prepares that live, which the player's first unit plays. False: there is no song for it.
bool PrepareTestPlay();

// Who speaks for buttons or notifications, as the settings name it: an idol, or the game itself.
enum class CharacterMessageType { SoundEffect, Notice };
std::string GetSelectedCharacterMessageText(int characterMessageId, CharacterMessageType type);
void LoadCharacterMessageImage(const Ref<VX::VX_ImageCustom>& image, int characterMessageId, CharacterMessageType type);

int LiveSeTypeId();  // the MasterLivePlaySe that notes sound like; 0: there is none

// How fast notes come, in tenths: 10 to 100. A live play has its own speed, or that of all, or that of its difficulty.
int GetDefaultNoteSpeed(DifficultyType difficulty);
int GetDefaultNoteSpeed(int livePlayId);
int GetSavedNoteSpeed(int livePlayId);
// These write the file, too. One: for its song, at all difficulties.
void SaveNoteSpeedOne(int livePlayId, int noteSpeed);
void ResetNoteSpeedOne(int livePlayId);
void SaveNoteSpeedAll(int noteSpeed);
void ResetNoteSpeedAll();
}  // namespace Live::SettingUtility
