// Actions that read the master data of idols. If a row is missing, the variables keep their
// values.
#include "engine/machine.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/queries/characters.h"

namespace Live {
ACTION(LIVE_MasterCard_GetCharacterIdList, std::vector<int>& _characterIdList, int& _count) {
  _characterIdList.clear();
  for (const MasterCharacter& character : MasterDataDatabase::FetchAll<MasterCharacter>())
    _characterIdList.push_back(character.CharacterId);
  _count = int(_characterIdList.size());
}

ACTION(LIVE_MasterCharacter_GetData, int _characterId, int& _characterKeyId, int& _characterSortNum,
       int& _defaultCostumeId, std::string& _name, std::string& _kana, std::string& _birthday,
       std::string& _constellation, std::string& _bloodType, std::string& _height, std::string& _bwh,
       std::string& _hobby, std::string& _favorite, std::string& _unfavorite, std::string& _cv, std::string& _story,
       std::string& _grade) {
  const MasterCharacter* character = MasterCharacterUtility::FetchMasterCharacter(_characterId);
  if (!character) return;
  _characterKeyId = character->CharacterKeyId;
  _characterSortNum = character->CharacterSortNum;
  _defaultCostumeId = character->DefaultCostumeId;
  _name = character->Name();
  _kana = character->Kana();
  _birthday = character->Birthday();
  _constellation = character->Constellation();
  _bloodType = character->BloodType();
  _height = character->Height();
  _bwh = character->Bwh();
  _hobby = character->Hobby();
  _favorite = character->Favorite();
  _unfavorite = character->Unfavorite();
  _cv = character->Cv();
  _story = character->Introduction();
  _grade = character->Grade();
}

ACTION(LIVE_MasterCharacterMessage_GetData, int _characterMessageId, int& _CharacterId, int& _CharacterKeyId,
       std::string& _StaminaRecoveryNotification, std::string& _ComebackNotification,
       std::string& _EnhancedItemNotification, std::string& _NotReceivedNotification, EventName _failureEvent) {
  const MasterCharacterMessage* message = MasterCharacterMessageUtility::FetchOne(_characterMessageId);
  if (!Assert(message, "findMaster is null.")) return Send(_failureEvent);
  _CharacterId = message->CharacterId;
  _CharacterKeyId = message->CharacterKeyId;
  _StaminaRecoveryNotification = message->StaminaRecoveryNotification();
  _ComebackNotification = message->ComebackNotification();
  _EnhancedItemNotification = message->EnhancedItemNotification();
  _NotReceivedNotification = message->NotReceivedNotification();
}
ACTION(LIVE_MasterTeam_GetDataByTeamId, int _TeamId, std::string& _TeamNameFull, EventName _failureEvent) {
  const MasterTeam* team = MasterTeamUtility::FetchOneByTeamId(_TeamId);
  if (!Assert(team, "findMaster is null.")) return Send(_failureEvent);
  _TeamNameFull = team->TeamNameFull();
}

ACTION(LIVE_MasterCostume_GetData, int _costumeId, int& _characterId, std::string& _costumeName, bool& _costumeOnlyFlg,
       int& _costumeRarity, int& _costumeSortNum, std::string& _costumeText, bool& _grantFlg) {
  const MasterCostume* costume = MasterCostumeUtility::FetchMasterCostume(_costumeId);
  if (!costume) return;
  _characterId = costume->CharacterId;
  _costumeName = costume->CostumeName();
  _costumeOnlyFlg = costume->CostumeOnlyFlag;
  _costumeRarity = costume->CostumeRarity;
  _costumeSortNum = costume->CostumeSortNum;
  _costumeText = costume->CostumeText();
  _grantFlg = costume->GrantFlag;
}

ACTION(LIVE_MasterFriendshipReward_GetData, int _friendshipRewardId, int& _characterId, int& _targetCharacterId,
       std::string& _clearConditionsText, int& _friendshipRewardType, ItemType& _rewardType, int& _rewardId,
       int& _rewardCount) {
  const MasterFriendshipReward* reward = MasterFriendshipRewardUtility::FetchOne(_friendshipRewardId);
  if (!reward) return;
  _characterId = reward->CharacterId;
  _targetCharacterId = reward->TargetCharacterId;
  _clearConditionsText = reward->ClearConditionsText();
  _friendshipRewardType = reward->ClearCondition;
  _rewardType = ItemType(reward->RewardType);
  _rewardId = reward->RewardId;
  _rewardCount = reward->RewardCount;
}
}  // namespace Live
