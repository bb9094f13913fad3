// Actions of state machines for the options of the card lists. Each change is saved on the device at once.
#include "engine/machine.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/live_choices.h"

namespace Live {
static OutGameSettingData& Options() { return LocalDataManager::Instance()->localData.outGameSettingData; }
template <class T> static void Save(T OutGameSettingData::*option, std::type_identity_t<T> value) {
  Options().*option = value;
  LocalDataManager::Instance()->Save();
}

ACTION(LIVE_LocalData_OutGameSettingData_GetCardSortPriorityData, CardSortPriority& _value) {
  _value = Options()._cardSortPriorityData;
}
ACTION(LIVE_LocalData_OutGameSettingData_SetCardSortPriorityData, CardSortPriority _value) {
  Save(&OutGameSettingData::_cardSortPriorityData, _value);
}
ACTION(LIVE_LocalData_OutGameSettingData_GetCardDescendSortData, bool& _value) {
  _value = Options()._cardDescendSortData;
}
ACTION(LIVE_LocalData_OutGameSettingData_SetCardDescendSortData, bool _value) {
  Save(&OutGameSettingData::_cardDescendSortData, _value);
}
ACTION(LIVE_LocalData_OutGameSettingData_GetCardEvolveNarrowPriorityData, CardEvolveNarrowPriority& _value) {
  _value = Options()._cardEvolveNarrowPriorityData;
}
ACTION(LIVE_LocalData_OutGameSettingData_SetCardEvolveNarrowPriority, CardEvolveNarrowPriority _value) {
  Save(&OutGameSettingData::_cardEvolveNarrowPriorityData, _value);
}

// Each also means the evolved cards of its rarity.
ACTION(LIVE_LocalData_OutGameSettingData_GetCardRarityNarrowData, bool& _rarityN, bool& _rarityR, bool& _raritySR,
       bool& _rarityUR) {
  const auto has = [all = int(Options()._cardRarityNarrowData)](RarityBitFlg one) { return (all & int(one)) != 0; };
  _rarityN = has(RarityBitFlg::N);
  _rarityR = has(RarityBitFlg::R);
  _raritySR = has(RarityBitFlg::SR);
  _rarityUR = has(RarityBitFlg::UR);
}
ACTION(LIVE_LocalData_OutGameSettingData_SetCardRarityNarrowData, bool _rarityN, bool _rarityR, bool _raritySR,
       bool _rarityUR) {
  const auto bit = [](bool isChosen, RarityBitFlg one) { return isChosen ? int(one) : 0; };
  Save(&OutGameSettingData::_cardRarityNarrowData,
       RarityBitFlg(bit(_rarityN, RarityBitFlg::N) | bit(_rarityR, RarityBitFlg::R) | bit(_raritySR, RarityBitFlg::SR) |
                    bit(_rarityUR, RarityBitFlg::UR)));
}

// The first unit, if the player no longer has the last one. 0: there is none.
ACTION(LIVE_LocalData_OutGameSettingData_GetLastUseUnitNo, int& _value) {
  _value = Chosen<LiveUnit>(PlayerDataUtility::GetUnitNoList());
}
ACTION(LIVE_LocalData_OutGameSettingData_SetLastUseUnitNo, int _value) { Choose<LiveUnit>(_value); }

ACTION(LIVE_LocalDataManager_PlayerSaveData_Get, int& PlayerId, std::string& PlayerUniqueId,
       std::string& CurrentResourceDataKey) {
  const PlayerSaveData& player = LocalDataManager::Instance()->localData.playerSaveData;
  PlayerId = player.playerId;
  PlayerUniqueId = player.playerUniqueId;
  CurrentResourceDataKey = player.currentResourceDataKey;
}
// Each time when something has been saved.
STAYING_ACTION(LIVE_LocalDataManager_OnSavedEvent, EventName sendEvent) {
  LocalDataManager::Instance()->onSavedEvent.Add(this, [=, this] { Send(sendEvent); });
}
}  // namespace Live
