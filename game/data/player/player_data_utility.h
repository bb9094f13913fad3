// Reads the player's data without changing it. Do not store the returned pointers: the next answer of the server can
// make them invalid.
#pragma once

#include <array>

#include "game/data/master/queries/cards.h"
#include "game/data/session/player_data.h"

namespace Live::PlayerDataUtility {
inline constexpr size_t MainCardNoListLength = 5, SubCardNoListLength = 10;  // the cards of a unit

// Units. The result for a missing unit is null or empty.
inline int GetUnitCount() { return int(Player().UnitList.size()); }
std::vector<int> GetUnitNoList();
const Api::PlayerUnit* GetUnit(int unitNo);
std::string GetUnitName(int unitNo);
std::vector<int> GetMainCardNo(int unitNo);  // an empty place has 0
std::vector<int> GetUnitCostumeId(int unitNo);
std::vector<int> GetAllMainCardNo();  // the main cards of all units, without duplicates
bool IsCardInUnit(int cardNo);        // true only for main cards
bool GetEnableLiveStart(int unitNo);  // true if the unit has no empty place
bool GetEnableUnitBreak(int unitNo);  // false for the favourite unit
bool GetExistSameMainCharacterIdUnit(int unitNo);
const MasterCard* GetFavoriteUnitMainCardMaster();  // the centre of the favourite unit

// Cards.
inline const std::vector<Api::PlayerCard>& GetPlayerCardList() { return Player().CardList; }
inline int GetPlayerCardCount() { return int(Player().CardList.size()); }
int GetPlayerCardBoxSpace();
std::vector<int> GetPlayerCardNoList();
const Api::PlayerCard* FindPlayerCard(int cardNo);
int FindPlayerCardId(int cardNo);
int FindPlayerCharacterId(int cardNo);  // 0 if the player does not have the card
inline bool IsCardCollect(int cardId) { return Player().CollectionCardIdList.contains(cardId); }

// The money for selling cards, and the experience and the chance of a skill level-up, in percent, when they strengthen
// another card.
int GetMoneySellCard(const std::vector<int>& cardNoList);
int GetExpMaterialCard(const std::vector<int>& cardNoList);
float GetProbabilitySkillLevelUp(int baseRarity, int baseSkillLevel, int baseSkillId,
                                 const std::vector<int>& cardNoList);

using MasterCardUtility::CardParameters;
CardParameters GetCardParam(const Api::PlayerCard& card, bool isMain, AttributeType musicType);
CardParameters GetCardParam(int cardNo, bool isMain, AttributeType musicType);
CardParameters GetCardParamList(const std::vector<int>& cardNoList, bool isMain, AttributeType musicType);  // the sum

// The materials for evolving a card. UseCount is the required number. An unused place is null.
using EvolveMaterials = std::array<std::shared_ptr<ItemData>, 4>;
EvolveMaterials FindMasterEvolveMaterialList(int cardRarity, int attribute);
EvolveMaterials FindMasterEvolveMaterialListByCardNo(int cardNo);
bool IsEnableEvolveCard(int cardNo);
bool IsEnableEvolveCard(const MasterCard& card);

// Items. Lists contain only items that the player has. A search by id also returns an item with a Count of 0.
ItemDataList GetStrengthenItemList();
ItemDataList GetMasterStrengthenItemListWithSort(bool descendingOrder);  // true sorts the weakest item first
std::shared_ptr<ItemData> FindMasterStrengthenItem(int strengthenItemId);
ItemDataList GetPlayerEvolveMaterialList();
std::shared_ptr<ItemData> FindPlayerEvolveMaterial(int materialId);
ItemDataList GetCostumeList();
std::shared_ptr<ItemData> FindCostume(int costumeId);
// Returns the items of these types, or of all types. Money and coins are included.
ItemDataList GetItemDataList(ItemBitFlg types = {}, AttributeType attribute = AttributeType::NONE);
ItemDataList GetItemDataList(ItemType type, AttributeType attribute = AttributeType::NONE);
std::vector<int> GetItemIdList(ItemBitFlg types = {}, AttributeType attribute = AttributeType::NONE);
std::vector<int> GetItemIdList(ItemType type, AttributeType attribute = AttributeType::NONE);
std::shared_ptr<ItemData> FindItemData(int itemId);  // null if the player does not have it

// Idols.
inline const std::vector<PlayerData::DummyPlayerCharacter>& GetCharacterDataList() { return Player().CharacterList; }
const PlayerData::DummyPlayerCharacter* GetCharacterData(int characterId);
std::vector<int> GetCharacterIdList();
std::vector<const MasterCostume*> GetCharacterCostumeList(int characterId);
Api::PlayerMemberRelation GetCharacterFriendship(int characterId, int targetCharacterId);
std::vector<const MasterCharacter*> CreateCharacterDataListFromHasCard();  // all idols of whom the player has a card
}  // namespace Live::PlayerDataUtility
