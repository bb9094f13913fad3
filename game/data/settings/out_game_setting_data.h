// What the player has chosen in lists of cards and for gachas; kept on the device.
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

// What becomes of drawn cards by itself.
struct GachaSettingData : VX::LocalSaveData {
  bool autoProtectFlag = true;
  bool skipStagingFlag = false;  // shows them at once
  bool autoSellFlag = false;
  bool autoStrengthenFlag = false;
  int autoStrengthenBaseCardNo =
      0;  // the card that learns from them; AutoStrengthenBaseCardNo knows whether it is there
  bool autoLimitbreakFlag = false;
  std::vector<RarityType> autoLimitbreakRaritys;
  bool autoLimitbreakMaxProtectFlag = true;  // protects those that need no further limit break
  FIELDS_OF(GachaSettingData, VX::LocalSaveData, autoProtectFlag, skipStagingFlag, autoSellFlag, autoStrengthenFlag,
            autoStrengthenBaseCardNo, autoLimitbreakFlag, autoLimitbreakRaritys, autoLimitbreakMaxProtectFlag)

  int AutoStrengthenBaseCardNo() const;  // 0: none, or the player has it no more
};

struct CharacterStoryLocalSave : VX::LocalSaveData {
  int iniTeamId = 0;  // at which the list of stories opens
  FIELDS_OF(CharacterStoryLocalSave, VX::LocalSaveData, iniTeamId)
};
}  // namespace Live
