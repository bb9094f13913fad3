// Questions about what the player has. None of them changes it. Pointers are for the moment: the next answer of the
// server may end them.
#pragma once

#include <array>

#include "game/data/master/queries/cards.h"
#include "game/data/session/player_data.h"

namespace Live::PlayerDataUtility {
inline constexpr size_t MainCardNoListLength = 5, SubCardNoListLength = 10;  // of a unit

PlayerData& Player();  // the session's

// Units. Who asks for one that is missing gets none or an empty list.
inline int GetUnitCount() { return int(Player().UnitList.size()); }
std::vector<int> GetUnitNoList();
const Api::PlayerUnit* GetUnit(int unitNo);
std::string GetUnitName(int unitNo);
std::vector<int> GetMainCardNo(int unitNo);  // 0: an empty place
std::vector<int> GetUnitCostumeId(int unitNo);
std::vector<int> GetAllMainCardNo();  // of all units, each once
bool IsCardInUnit(int cardNo);        // as a main card
bool GetEnableLiveStart(int unitNo);  // no place is empty
bool GetEnableUnitBreak(int unitNo);  // the favourite cannot be broken up
bool GetExistSameMainCharacterIdUnit(int unitNo);
const MasterCard* GetFavoriteUnitMainCardMaster();  // the centre of the favourite unit

// Cards.
inline const std::vector<Api::PlayerCard>& GetPlayerCardList() { return Player().CardList; }
inline int GetPlayerCardCount() { return int(Player().CardList.size()); }
int GetPlayerCardBoxSpace();
std::vector<int> GetPlayerCardNoList();
const Api::PlayerCard* FindPlayerCard(int cardNo);
int FindPlayerCardId(int cardNo);
int FindPlayerCharacterId(int cardNo);  // 0: nobody
inline bool IsCardCollect(int cardId) { return Player().CollectionCardIdList.contains(cardId); }

// What cards bring when they are sold, or when another card learns from them.
int GetMoneySellCard(const std::vector<int>& cardNoList);
int GetExpMaterialCard(const std::vector<int>& cardNoList);
float GetProbabilitySkillLevelUp(int baseRarity, int baseSkillLevel, int baseSkillId,
                                 const std::vector<int>& cardNoList);  // percent

using MasterCardUtility::CardParameters;
CardParameters GetCardParam(const Api::PlayerCard& card, bool isMain, AttributeType musicType);
CardParameters GetCardParam(int cardNo, bool isMain, AttributeType musicType);
CardParameters GetCardParamList(const std::vector<int>& cardNoList, bool isMain, AttributeType musicType);  // their sum

// What it takes to evolve a card: up to four materials, whose UseCount is what is needed. None: that place is free.
using EvolveMaterials = std::array<std::shared_ptr<ItemData>, 4>;
EvolveMaterials FindMasterEvolveMaterialList(int cardRarity, int attribute);
EvolveMaterials FindMasterEvolveMaterialListByCardNo(int cardNo);
bool IsEnableEvolveCard(int cardNo);
bool IsEnableEvolveCard(const MasterCard& card);

// Items. Lists leave out what the player does not have; who asks for one by its id also gets one whose count is 0.
ItemDataList GetStrengthenItemList();
ItemDataList GetMasterStrengthenItemListWithSort(bool descendingOrder);  // true: the weakest first
std::shared_ptr<ItemData> FindMasterStrengthenItem(int strengthenItemId);
ItemDataList GetPlayerEvolveMaterialList();
std::shared_ptr<ItemData> FindPlayerEvolveMaterial(int materialId);
ItemDataList GetCostumeList();
std::shared_ptr<ItemData> FindCostume(int costumeId);
// Of these types, or of all; coins and the like are among them.
ItemDataList GetItemDataList(ItemBitFlg types = {}, AttributeType attribute = AttributeType::NONE);
ItemDataList GetItemDataList(ItemType type, AttributeType attribute = AttributeType::NONE);
std::shared_ptr<ItemData> FindItemData(int itemId);  // that the player has

// Idols.
inline const std::vector<PlayerData::DummyPlayerCharacter>& GetCharacterDataList() { return Player().CharacterList; }
const PlayerData::DummyPlayerCharacter* GetCharacterData(int characterId);
std::vector<int> GetCharacterIdList();
std::vector<const MasterCostume*> GetCharacterCostumeList(int characterId);
Api::PlayerMemberRelation GetCharacterFriendship(int characterId, int targetCharacterId);
std::vector<const MasterCharacter*> CreateCharacterDataListFromHasCard();  // those of the player's cards
}  // namespace Live::PlayerDataUtility
