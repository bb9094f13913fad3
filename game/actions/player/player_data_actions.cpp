// Actions of state machines that read the player's things. For missing ones the variables stay as they are.
#include <algorithm>
#include <charconv>

#include "engine/machine.h"
#include "game/data/master/queries/card_search.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/common.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/materials.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_utility.h"
#include "game/data/session/saved_player.h"
#include "game/data/session/stamina.h"

namespace Live {
using PlayerDataUtility::CardParameters;
using enum CardParameterType;

// An id that stands in a text.
static int NumberIn(const std::string& text) {
  // The 0 stays if the text doesn't begin with a number or the number is too large for an int, as
  // from_chars then leaves it alone and throws nothing. "12" gives 12, "12a" also gives 12, and
  // "a12" or " 12" gives 0.
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}
// Through std::invoke the key can be a pointer to a member or a function, so lists of structs and
// lists of pointers share this loop. Order and duplicates are kept.
template <class List, class Key> static std::vector<int> IdsOf(const List& list, Key key) {
  std::vector<int> ids;
  for (const auto& one : list) ids.push_back(std::invoke(key, one));
  return ids;
}
// The pointers in the list must not be null, since each one is followed.
static std::vector<int> IdsOf(const ItemDataList& items) {
  return IdsOf(items, [](const std::shared_ptr<ItemData>& item) { return item->ItemId; });
}
// A missing item counts as 0, so the actions that use this write their count in either case, where
// others leave their variables alone.
static int CountOf(const std::shared_ptr<ItemData>& item) { return item ? item->Count : 0; }

// ---- the player

ACTION(LIVE_GameManager_PlayerData_GetPlayerInfo, int& _PlayerId, PlayerGroupType& _GroupType, std::string& _Name,
       std::string& _Introduction, int& _Level, int& _Exp, int& _Money, int& _PaidMoney, int& _PaidMoneyFree,
       int& _TotalCoin, int& _FriendPoint, int& _Stamina, int& _MaxStamina, int64_t& _StaminaRecoverTime, int& _TitleId,
       int& _CharacterId, int& _CardId, int& _CardBoxSize, int& _LastUseUnitNo, int& _FavoriteUnitNo,
       int& _ExchangePoint) {
  const Api::PlayerInfo& player = Player().PlayerInfo;
  const Api::PlayerCoinInfo& coins = Player().PlayerCoinInfo;
  // An id of 0 means that the player's data isn't there yet. The test stands before the first
  // write, so a machine doesn't get a half-filled player.
  if (!Assert(player.PlayerId, "PlayerInfo is Invalid.")) return;
  _PlayerId = player.PlayerId;
  // The group isn't stored with the player; it is derived from the id.
  _GroupType = MasterCommonUtility::GetPlayerGroupId(player.PlayerId);
  // The name and the stamina come from SavedPlayer and Stamina, although the record has a stamina
  // of its own. The rest is copied from the record and the coins.
  _Name = SavedPlayer::PlayerName();
  _Introduction = player.Introduction;
  _Level = player.Level;
  _Exp = player.Exp;
  _Money = player.Money;
  _PaidMoney = coins.PaidCoin;
  _PaidMoneyFree = coins.FreeCoin;
  _TotalCoin = coins.TotalCoin;
  _FriendPoint = player.FriendPoint;
  _Stamina = Stamina::PlayerStamina();
  _MaxStamina = player.MaxStamina;
  _StaminaRecoverTime = player.StaminaRecoverTime;
  _TitleId = player.TitleId;
  _CharacterId = player.CharacterId;
  _CardId = player.CardId;
  _CardBoxSize = player.CardBoxSize;
  _LastUseUnitNo = player.LastUseUnitNo;
  _FavoriteUnitNo = player.FavoriteUnitNo;
  _ExchangePoint = player.ExchangePoint;
}
ACTION(LIVE_GameManager_PlayerData_GetFavoriteNo, int& _value) { _value = Player().PlayerInfo.FavoriteUnitNo; }
ACTION(LIVE_GameManager_PlayerData_HomeBadge, int& _MissionClearCount, int& _MissionNewCount, int& _NewsCount,
       int& _PresentCount) {
  const Api::HomeBadge& badge = Player().HomeBadge;
  _MissionClearCount = badge.MissionClearCount;
  _MissionNewCount = badge.MissionNewCount;
  _NewsCount = badge.NewsCount;
  _PresentCount = badge.PresentCount;
}
ACTION(LIVE_GameManager_PlayerData_SetOnceSkippedStoragePermission, bool _IsSkipped) {
  SavedPlayer::SetOnceSkippedStoragePermission(_IsSkipped);
}
ACTION(LIVE_GameManager_PlayerData_GetOnceSkippedStoragePermission, bool& _IsSkipped) {
  _IsSkipped = SavedPlayer::OnceSkippedStoragePermission();
}

// ---- cards

ACTION(LIVE_GameManager_PlayerData_GetCardNoList, std::vector<int>& _CardNoList, int& _Count) {
  // These are numbers of single cards, not ids of master cards: a player with two copies of a card
  // has two entries.
  _CardNoList = PlayerDataUtility::GetPlayerCardNoList();
  _Count = int(_CardNoList.size());
}
ACTION(LIVE_GameManager_PlayerData_GetCardNoListOption, const std::vector<int>& _ignoreNoList, AttributeType _type,
       CardSortPriority _priority, CardEvolveNarrowPriority _evolvePriority, CardProtectNarrowPriority _protectPriority,
       int _sameCheckCardId, CardSameNarrowPriority _samePriority, bool _descendingOrder, bool _rarityN, bool _rarityR,
       bool _raritySR, bool _rarityUR, bool _levelMax, bool _StrengthenMax, bool _limitbreakMax,
       std::vector<int>& _noList, int& _count) {
  // Each has two bits: as it comes, and evolved.
  const int rarities = (_rarityN ? 3 : 0) | (_rarityR ? 12 : 0) | (_raritySR ? 48 : 0) | (_rarityUR ? 192 : 0);
  // With _rarityN and _raritySR the flags are 3 | 48 = 51, and with all four 3 | 12 | 48 | 192 =
  // 255. If none is set the value is 0, which is passed on as it is and not turned into all
  // rarities. _levelMax and _StrengthenMax set the same condition, so one of them is enough.
  const std::vector<CardPair> cards = UnitUtility::FindCards({.Attribute = _type,
                                                              .RarityFlgs = RarityBitFlg(rarities),
                                                              .EvolveFlg = _evolvePriority,
                                                              .ProtectFlg = _protectPriority,
                                                              .CheckSameCardId = _sameCheckCardId,
                                                              .SameFlg = _samePriority,
                                                              .ContainStrengthenMax = _levelMax || _StrengthenMax,
                                                              .ContainLimitBreakMax = _limitbreakMax},
                                                             _ignoreNoList, _priority, _descendingOrder);
  // Just the CardNo of each pair is kept, in the order of the search. The other actions for cards
  // of the player take these numbers.
  _noList = IdsOf(cards, [](const CardPair& card) { return card.playerCard.CardNo; });
  _count = int(_noList.size());
}
ACTION(LIVE_GameManager_PlayerData_GetCardData, int _CardNo, int& _CardId, int& _Level, int& _Exp, int& _SkillLevel,
       bool& _EvolveFlag, int& _LimitBreak, bool& _ProtectFlag) {
  const Api::PlayerCard* const card = PlayerDataUtility::FindPlayerCard(_CardNo);
  // An unknown number is an ordinary case here and isn't logged; the variables keep the values of
  // the card before.
  if (!card) return;
  _CardId = card->CardId;
  _Level = card->Level;
  _Exp = card->Exp;
  _SkillLevel = card->SkillLevel;
  _EvolveFlag = card->EvolveFlag;
  _LimitBreak = card->LimitBreak;
  _ProtectFlag = card->ProtectFlag;
}
ACTION(LIVE_GameManager_PlayerData_GetAllPlayerCardCount, int& _value) {
  _value = PlayerDataUtility::GetPlayerCardCount();
}
ACTION(LIVE_GameManager_PlayerData_IsEnableReinforceSkillLevel, int _cardId, int _cardLevel, int _materialCardId,
       int _materialCardLevel, bool& _enable) {
  const MasterCard* const card = MasterCardUtility::FetchMasterCard(_cardId);
  const MasterCard* const material = MasterCardUtility::FetchMasterCard(_materialCardId);
  // If one of the two cards is unknown, _enable keeps its old value and doesn't become false, so a
  // machine should set it beforehand.
  if (!Assert(card && material, "master card data is not found.")) return;
  // Both cards must have a skill. The test for it comes first, so the probability isn't looked up
  // for a SkillId of 0. After that even the smallest chance above 0 is enough.
  _enable = card->SkillId && material->SkillId &&
            MasterCardBaseUtility::FindProbabilitySkillLevelUp(card->CardRarity, _cardLevel, card->SkillId,
                                                               material->CardRarity, _materialCardLevel) > 0;
}
ACTION(LIVE_GameManager_PlayerData_IsEnableEvolveCard, int _cardNo, bool& _enable) {
  _enable = PlayerDataUtility::IsEnableEvolveCard(_cardNo);
}
ACTION(LIVE_GameManager_PlayerData_GetIsCardCollection, int _cardId, bool& _isCollect) {
  _isCollect = PlayerDataUtility::IsCardCollect(_cardId);
}
// The list is taken by value, so it can be thinned out here and handed back. The remaining ids
// keep their order.
static std::vector<int> CardIds(bool onlyAcquired, std::vector<int> ids) {
  if (onlyAcquired) std::erase_if(ids, [](int id) { return !PlayerDataUtility::IsCardCollect(id); });
  return ids;
}
ACTION(LIVE_GameManager_PlayerData_GetCardIdList, bool _onlyAcquired, AttributeType _AttributeType, int _CharacterId,
       std::vector<int>& _cardIdList, int& _count) {
  // These are ids of master cards. Without _onlyAcquired the list also has cards that the player
  // has not collected.
  _cardIdList = CardIds(_onlyAcquired, MasterCardUtility::FindCardIds(_CharacterId, _AttributeType));
  _count = int(_cardIdList.size());
}
ACTION(LIVE_GameManager_PlayerData_GetCardIdListOption, bool _onlyAcquired, AttributeType _AttributeType,
       int _CharacterId, RarityBitFlg _rarity, std::vector<int>& _cardIdList, int& _count) {
  // As LIVE_GameManager_PlayerData_GetCardIdList, with the search narrowed to the given rarities.
  _cardIdList = CardIds(_onlyAcquired, MasterCardUtility::FindCardIds(_CharacterId, _AttributeType, _rarity));
  _count = int(_cardIdList.size());
}

// ---- stories and gachas

ACTION(LIVE_GameManager_PlayerData_GetMainStoryIdList, std::vector<int>& _MainStoryIdList, int& _Count) {
  _MainStoryIdList = IdsOf(Player().PlayerMainStoryList, &Api::PlayerMainStory::MainStoryId);
  _Count = int(_MainStoryIdList.size());
}
ACTION(LIVE_GameManager_PlayerData_GetPlayerMainStoryData, const std::string& _MainStoryId, int& _State) {
  const auto& stories = Player().PlayerMainStoryList;
  // The id comes as a text, so "101" finds story 101. A text without a number searches for 0.
  const auto story = std::ranges::find(stories, NumberIn(_MainStoryId), &Api::PlayerMainStory::MainStoryId);
  // A missing story is logged and _State stays. The log shows the text as it came, not the number
  // read from it.
  if (Assert(story != stories.end(), "the player has no story {0}", _MainStoryId)) _State = story->State;
}
ACTION(LIVE_GameManager_PlayerData_GetGachaIdList, std::vector<int>& _GachaIdList, int& _Count) {
  _GachaIdList = IdsOf(Player().GachaScheduleList, &Api::GachaSchedule::GachaId);
  _Count = int(_GachaIdList.size());
}
ACTION(LIVE_GameManager_PlayerData_GetGachaScheduleData, const std::string& _GachaId, GachaType& _Type, int& _Priority,
       int& _LayoutGroupId, bool& _OnceDiscountFlag, std::vector<std::string>& _AppealCardIdList, int64_t& _StartDate,
       int64_t& _EndDate, std::string& _MbGachaTopDetailId, std::string& _MbGachaInformationId) {
  const auto& gachas = Player().GachaScheduleList;
  const auto gacha = std::ranges::find(gachas, NumberIn(_GachaId), &Api::GachaSchedule::GachaId);
  // The schedule holds the gachas that the server sent for this player, so an id from elsewhere
  // may be missing. Then the variables still show the gacha before.
  if (!Assert(gacha != gachas.end(), "GachaSchedule data is not found.")) return;
  _Type = GachaType(gacha->GachaType);
  _Priority = gacha->Priority;
  _LayoutGroupId = gacha->LayoutGroupId;
  _OnceDiscountFlag = gacha->OnceDiscountFlag;
  _AppealCardIdList = gacha->AppealCardIdList;
  // The times are passed on as numbers, as they came; turning them into a date is left to the
  // machine.
  _StartDate = gacha->StartTime;
  _EndDate = gacha->EndTime;
  _MbGachaTopDetailId = gacha->MbGachaTopDetailId;
  _MbGachaInformationId = gacha->MbGachaInformationId;
}

// ---- items

ACTION(LIVE_GameManager_PlayerData_GetStrengthenItemIdList, std::vector<int>& _StrengthenItemId, int& _Count) {
  // Reads the player's own list, while the sorted variant below starts from
  // GetMasterStrengthenItemListWithSort, so the two lists need not have the same items.
  _StrengthenItemId = IdsOf(PlayerDataUtility::GetStrengthenItemList());
  _Count = int(_StrengthenItemId.size());
}
ACTION(LIVE_GameManager_PlayerData_GetStrengthenItemIdListWithSort, bool _descendingOrder,
       std::vector<int>& _StrengthenitemIdList, int& _count) {
  // Use the same _descendingOrder here and for
  // LIVE_GameManager_PlayerData_GetStrengthenItemCountListByBaseCard: both take the items in this
  // order, so the places of the ids and the counts match.
  _StrengthenitemIdList = IdsOf(PlayerDataUtility::GetMasterStrengthenItemListWithSort(_descendingOrder));
  _count = int(_StrengthenitemIdList.size());
}
ACTION(LIVE_GameManager_PlayerData_GetStrengthenItemData, int _StrengthenItemId, int& _Count) {
  _Count = CountOf(PlayerDataUtility::FindMasterStrengthenItem(_StrengthenItemId));
}
// How many of each item bring a card to its highest level, in the order of the list; it ends where that is reached.
ACTION(LIVE_GameManager_PlayerData_GetStrengthenItemCountListByBaseCard, bool _descendingOrder, int _cardNo,
       std::vector<int>& _strengthenItemCountList) {
  const Api::PlayerCard* const card = PlayerDataUtility::FindPlayerCard(_cardNo);
  const MasterCard* const master = card ? MasterCardUtility::FetchMasterCard(card->CardId) : nullptr;
  // An unknown card leaves the old list in the variable; it is emptied further down, once the card
  // is known.
  if (!master) return;
  const int highest = MasterCardBaseUtility::FindMaxLevel(master->CardRarity);
  // Experience is counted from the beginning, not within a level, so the difference is what is
  // still missing. If the highest level needs 10000 and the card has 7300, that is 2700.
  int missing = MasterCardExpUtility::GetExp(master->CardRarity, highest) - card->Exp;
  _strengthenItemCountList.clear();
  // Each item in turn gives as much as is needed or as there is. With 2700 missing, two items of
  // 1000 each give 2 and leave 700; of ten items of 500 each, (700 + 499) / 500 = 2 are taken.
  // That leaves -300, so the list ends as {2, 2}.
  for (const auto& item : PlayerDataUtility::GetMasterStrengthenItemListWithSort(_descendingOrder)) {
    // A card that has reached its highest level gets an empty list.
    if (missing <= 0) break;
    const MasterStrengthenItem* const row = item->Master<MasterStrengthenItem>();
    const int exp = row ? row->BaseExp : 0;
    // The division rounds up, since a part of an item can't be used. An item without experience
    // would divide by 0, so it is taken in full and leaves `missing` as it was. An item without a
    // master row still gets an entry of 0, which keeps the places in line with the list of ids.
    const int count = !row ? 0 : exp ? std::min((missing + exp - 1) / exp, item->Count) : item->Count;
    missing -= count * exp;
    _strengthenItemCountList.push_back(count);
  }
}
ACTION(LIVE_GameManager_PlayerData_GetStrengthenItem, int _strengthenItemId, int& _count, int& _exp,
       int& _skillUpPercentage, std::string& _name, std::string& _text, int& _rarity, int& _maxStackCount) {
  const auto item = PlayerDataUtility::FindMasterStrengthenItem(_strengthenItemId);
  const MasterStrengthenItem* const row = item ? item->Master<MasterStrengthenItem>() : nullptr;
  // Without a master row even the count isn't written, unlike in
  // LIVE_GameManager_PlayerData_GetStrengthenItemData, which needs no row.
  if (!row) return;
  // How many there are comes from the item; the rest are fixed values of its master row.
  _count = item->Count;
  _exp = row->BaseExp;
  _skillUpPercentage = row->BaseSkillLevelUp;
  _name = row->ItemName();
  _text = row->ItemText();
  _rarity = row->StrengthenItemRarity;
  _maxStackCount = row->MaxStackNum;
}
ACTION(LIVE_GameManager_PlayerData_GetEvolveMaterialIdList, std::vector<int>& _MaterialId, int& _Count) {
  _MaterialId = IdsOf(PlayerDataUtility::GetPlayerEvolveMaterialList());
  _Count = int(_MaterialId.size());
}
ACTION(LIVE_GameManager_PlayerData_GetEvolveMaterialData, int _MaterialId, int& _Count, std::string& _Name) {
  const auto material = PlayerDataUtility::FindPlayerEvolveMaterial(_MaterialId);
  // The count is written in any case, 0 for a missing material, but the name just if there is a
  // master row. Together they can show 0 beside the name of the material before.
  _Count = CountOf(material);
  if (const auto* const row = material ? material->Master<MasterEvolveMaterial>() : nullptr)
    _Name = row->MaterialName();
}
ACTION(LIVE_GameManager_PlayerData_GetEvolveMaterialCount, int _materialId, int& _count) {
  _count = CountOf(PlayerDataUtility::FindPlayerEvolveMaterial(_materialId));
}
ACTION(LIVE_GameManager_PlayerData_GetStaminaRecoveryItemIdList, std::vector<int>& _StaminaItemIdList, int& _Count) {
  // Every entry of ItemList() is taken; nothing is filtered by type here.
  _StaminaItemIdList = IdsOf(Player().ItemList());
  _Count = int(_StaminaItemIdList.size());
}
ACTION(LIVE_GameManager_PlayerData_GetItemIdList, ItemBitFlg _itemBitFlg, AttributeType _attributeType,
       std::vector<int>& _itemIdList) {
  // _itemBitFlg can name several kinds of items at once, so the ids alone don't tell of which kind
  // each one is.
  _itemIdList = PlayerDataUtility::GetItemIdList(_itemBitFlg, _attributeType);
}
// With a type, an item that the player lacks is shown with a count of 0, and else as no item.
ACTION(LIVE_GameManager_PlayerData_GetItemData, int _itemId, ItemType _selectItemType, ItemType& _itemType, int& _count,
       int& _maxStackCount, std::string& _countText, std::string& _name, std::string& _description,
       AttributeType& _attributeType) {
  // Looks for the item by its id alone; _selectItemType matters just when the search finds
  // nothing. An id of 0 or the type NONE then gives no item.
  std::shared_ptr<ItemData> item = PlayerDataUtility::FindItemData(_itemId);
  if (!item && _itemId && _selectItemType != ItemType::NONE)
    item = std::make_shared<ItemData>(_selectItemType, _itemId, 0);
  _itemType = item ? item->ItemType : ItemType::NONE;
  _attributeType = item ? item->Attribute() : AttributeType::NONE;
  // Unlike in the other actions for items, all outputs are reset before the return below, so
  // nothing of an earlier item stays on the screen when there is none.
  _count = _maxStackCount = 0;
  _countText = _name = _description = "";
  if (!item) return;
  _count = item->Count;
  _maxStackCount = item->MaxStackCount();
  _countText = item->ItemCountText();
  _name = item->SimpleItemName();
  _description = item->ItemDescription();
}

// ---- idols and their costumes

ACTION(LIVE_GameManager_PlayerData_GetCollectionCostumeIdList, bool _isOnlyGrantFlag, bool _isOnlyEnableGet,
       std::vector<int>& _costumeIdList) {
  _costumeIdList.clear();
  for (const std::shared_ptr<ItemData>& costume : Player().CostumeList()) {
    const MasterCostume* const row = costume->Master<MasterCostume>();
    // A costume must be in the player's collection, whatever the flags say. _isOnlyEnableGet drops
    // those at their maximum, as with a count of 1 and a maximum of 1, and it also asks for
    // GrantFlag, as _isOnlyGrantFlag does. With neither flag set a costume needs no master row.
    if (Player().CollectionCostumeIdList.contains(costume->ItemId) &&
        (!_isOnlyEnableGet || costume->Count < costume->MaxStackCount()) &&
        ((!_isOnlyGrantFlag && !_isOnlyEnableGet) || (row && row->GrantFlag)))
      _costumeIdList.push_back(costume->ItemId);
  }
}
ACTION(LIVE_GameManager_PlayerData_GetCharacterIdList, std::vector<int>& _characterIdList) {
  _characterIdList = PlayerDataUtility::GetCharacterIdList();
}
ACTION(LIVE_GameManager_PlayerData_GetCharacterData, int _characterId, std::vector<int>& _costumeIdList) {
  // For an unknown idol the variable keeps its old list, and nothing is logged.
  if (const auto* const character = PlayerDataUtility::GetCharacterData(_characterId))
    _costumeIdList = character->CostumeIdList;
}
// Costumes of one category are the same dress for different idols; those without a category count one by one.
static bool HasCostume(const PlayerData::DummyPlayerCharacter& character, int costumeId) {
  // May be null for an unknown id. Then just the first test below can match, by the id itself.
  const MasterCostume* const wanted = MasterDataDatabase::FetchOne<&MasterCostume::CostumeId>(costumeId);
  return std::ranges::any_of(character.CostumeList(), [&](const MasterCostume* own) {
    // If costume 12 has category 4, an idol with costume 57 of category 4 has it too. A category
    // of 0 means none, and without the test for it all costumes without a category would count as
    // the same.
    return own && (own->CostumeId == costumeId ||
                   (wanted && wanted->CostumeCategory && own->CostumeCategory == wanted->CostumeCategory));
  });
}
ACTION(LIVE_GameManager_PlayerData_IsExistCostumeInCharacterCloset, int _characterId, int _costumeId, bool& _isExist) {
  const auto* const character = PlayerDataUtility::GetCharacterData(_characterId);
  // An unknown idol has no costumes, so the answer is false; the variable is written in each case.
  _isExist = character && HasCostume(*character, _costumeId);
}
ACTION(LIVE_GameManager_PlayerData_IsExistCharacterNotHaveCostume, int _costumeId, bool& _isExist) {
  // An unknown costume gives false, as otherwise every idol would seem to lack it. The search ends
  // at the first idol without the costume or one of its category, and if all have it the answer is
  // false.
  _isExist = MasterDataDatabase::FetchOne<&MasterCostume::CostumeId>(_costumeId) &&
             std::ranges::any_of(PlayerDataUtility::GetCharacterDataList(),
                                 [&](const auto& character) { return !HasCostume(character, _costumeId); });
}
}  // namespace Live
