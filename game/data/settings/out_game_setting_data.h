// The player's options for lists of cards and for gachas, which are saved on the device.
#pragma once

#include "game/data/config/game_enums.h"
#include "game/framework/local_save_manager.h"

namespace Live {
enum class CardSortPriority { NONE, Dance, Vocal, Mental, Physical, Visual, Life, Get, Rarity, Level, Character };
NAMES(CardSortPriority, NONE, Dance, Vocal, Mental, Physical, Visual, Life, Get, Rarity, Level, Character)
enum class CardEvolveNarrowPriority {
  NONE,
  NonEvolve,
  Evolve,
  EnableEvolve,
  DisableEvolve,
  NonExistEvolveInDictionary,  // the player has never had its evolved form
};
NAMES(CardEvolveNarrowPriority, NONE, NonEvolve, Evolve, EnableEvolve, DisableEvolve, NonExistEvolveInDictionary)

struct OutGameSettingData : VX::LocalSaveData {
  CardSortPriority _cardSortPriorityData = CardSortPriority::Get;
  CardEvolveNarrowPriority _cardEvolveNarrowPriorityData = CardEvolveNarrowPriority::NONE;
  bool _cardDescendSortData = true;
  RarityBitFlg _cardRarityNarrowData{85};  // all that are not evolved
  int _lastUseUnitNo = -1;                 // none
  FIELDS_OF(OutGameSettingData, VX::LocalSaveData, _cardSortPriorityData, _cardEvolveNarrowPriorityData,
            _cardDescendSortData, _cardRarityNarrowData, _lastUseUnitNo)
};

// How the server uses up cards of a gacha as they are drawn.
struct GachaSettingData : VX::LocalSaveData {
  bool autoProtectFlag = true;
  bool skipStagingFlag = false;  // shows them at once
  bool autoSellFlag = false;
  bool autoStrengthenFlag = false;
  int autoStrengthenBaseCardNo = 0;  // the card that is strengthened; read it with AutoStrengthenBaseCardNo()
  bool autoLimitbreakFlag = false;
  std::vector<RarityType> autoLimitbreakRaritys;
  bool autoLimitbreakMaxProtectFlag = true;  // protects those that need no further limit break
  FIELDS_OF(GachaSettingData, VX::LocalSaveData, autoProtectFlag, skipStagingFlag, autoSellFlag, autoStrengthenFlag,
            autoStrengthenBaseCardNo, autoLimitbreakFlag, autoLimitbreakRaritys, autoLimitbreakMaxProtectFlag)

  int AutoStrengthenBaseCardNo() const;  // 0: none, or the player no longer has the card
  void CopyData(const GachaSettingData& copy) {
    const bool wasLoaded = isLoaded;
    *this = copy;
    isLoaded = wasLoaded;
  }
  void ResetDefault() { CopyData({}); }
};
struct GachaAutoStrengthenData {
  int AutoStrengthenBaseCardNo = 0;
};
// The options while the player edits them. They survive a visit to the list in which the base card is chosen.
struct TempGachaSettingData {
  GachaSettingData TempLocalData;
  bool IsContinuationGachaSetting = false;

  const std::optional<GachaAutoStrengthenData>& TempStrengthenData() const { return tempStrengthenData_; }
  void SetTempStrengthenData(std::optional<GachaAutoStrengthenData> chosen) {
    tempStrengthenData_ = chosen;
    IsContinuationGachaSetting = true;
  }

 private:
  std::optional<GachaAutoStrengthenData> tempStrengthenData_;
};

struct CharacterStoryLocalSave : VX::LocalSaveData {
  int iniTeamId = 0;  // the team whose stories are shown first
  FIELDS_OF(CharacterStoryLocalSave, VX::LocalSaveData, iniTeamId)
};
}  // namespace Live
