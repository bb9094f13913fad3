// What becomes of drawn cards by itself. The player edits a copy of these options, which survives a visit to the list
// in which he chooses a card.
#pragma once

#include <functional>

#include "game/data/settings/out_game_setting_data.h"

namespace Live::GachaSettingUtility {
inline constexpr const char* SelectStrengthenCardSceneName = "GachaSettingSelectCardScene";

Live::GachaSettingData& GachaSettingData();  // as saved
std::optional<Live::TempGachaSettingData>& TempGachaSettingData();
void LoadData();  // begins to edit
void SaveData();  // ends it; DeleteTempData ends it without a change
void DeleteTempData();
bool IsContinuationGachaSetting();  // the player has come back from the list

// Whether good cards could be used up without a question.
bool IsWarningGachaSetting();
void OpenWarningGachaSettingPopup(std::function<void(bool isSure)> answer);
}  // namespace Live::GachaSettingUtility
