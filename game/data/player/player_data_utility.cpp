/*
 * Answers questions about the player's units, cards, items and idols by searching the lists that
 * Player() holds and joining the hits with rows of master data. A typical path goes from a unit
 * number to its card numbers, from a card number to the player's card, and from that card's CardId
 * to the master row with rarity, attribute and character. A miss travels along this path as null,
 * 0 or an empty value, so later steps have to test for it. Item answers share the player's own
 * ItemData objects, except where a required number is added or money is wrapped as an item.
 * Nothing is cached here, so a repeated call searches again.
 */
#include "game/data/player/player_data_utility.h"

#include <algorithm>

#include "game/data/config/game_enum_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/strengthening.h"
#include "game/data/player/item_data.h"

namespace Live {
// Linear search by a member pointer; the first match wins. The result points into the vector
// itself, so it dies when the vector reallocates or is replaced. A miss is null without any
// report, which lets callers choose whether it deserves an Assert.
template <class Record> static const Record* Find(const std::vector<Record>& all, int Record::*key, int value) {
  const auto found = std::ranges::find(all, value, key);
  return found == all.end() ? nullptr : &*found;
}
template <class Record> static std::vector<int> Keys(const std::vector<Record>& all, int Record::*key) {
  std::vector<int> keys;
  for (const Record& record : all) keys.push_back(record.*key);
  return keys;
}

// ---- units

std::vector<int> PlayerDataUtility::GetUnitNoList() { return Keys(Player().UnitList, &Api::PlayerUnit::UnitNo); }
// A miss is reported by Assert and then still handed back as null, so callers have to test the
// pointer.
const Api::PlayerUnit* PlayerDataUtility::GetUnit(int unitNo) {
  const auto* unit = Find(Player().UnitList, &Api::PlayerUnit::UnitNo, unitNo);
  Assert(unit, "unit is not found(no ={0}).", unitNo);
  return unit;
}
// Copies one member out of the unit, or gives a default value for a missing unit: an empty name or
// an empty list. The getters below therefore need no null test of their own.
template <class T> static T OfUnit(int unitNo, T Api::PlayerUnit::*member) {
  const Api::PlayerUnit* unit = PlayerDataUtility::GetUnit(unitNo);
  return unit ? unit->*member : T();
}
std::string PlayerDataUtility::GetUnitName(int unitNo) { return OfUnit(unitNo, &Api::PlayerUnit::Name); }
std::vector<int> PlayerDataUtility::GetMainCardNo(int unitNo) {
  return OfUnit(unitNo, &Api::PlayerUnit::MainCardNoList);
}
std::vector<int> PlayerDataUtility::GetUnitCostumeId(int unitNo) {
  return OfUnit(unitNo, &Api::PlayerUnit::CostumeIdList);
}
// Keeps the order of first appearance. The 0 of an empty place is treated like any other number:
// units with {5, 0, 7} and {7, 0, 9} give {5, 0, 7, 9}.
std::vector<int> PlayerDataUtility::GetAllMainCardNo() {
  std::vector<int> all;
  for (const Api::PlayerUnit& unit : Player().UnitList)
    for (const int number : unit.MainCardNoList)
      if (std::ranges::find(all, number) == all.end()) all.push_back(number);
  return all;
}
bool PlayerDataUtility::IsCardInUnit(int cardNo) {
  return std::ranges::any_of(Player().UnitList, [cardNo](const Api::PlayerUnit& unit) {
    return std::ranges::find(unit.MainCardNoList, cardNo) != unit.MainCardNoList.end();
  });
}
bool PlayerDataUtility::GetEnableLiveStart(int unitNo) { return !std::ranges::count(GetMainCardNo(unitNo), 0); }
// Needs at least one filled place, so a unit with only zeros gives false, as does a missing unit
// with its empty list.
bool PlayerDataUtility::GetEnableUnitBreak(int unitNo) {
  return unitNo != Player().PlayerInfo.FavoriteUnitNo &&
         std::ranges::any_of(GetMainCardNo(unitNo), [](int number) { return number != 0; });
}
// Looks up the character of each filled place and stops at the first one that the set already
// holds. Characters 4, 7, 4 give true at the third card, because its insert fails. Zeros are
// skipped before the lookup, so two empty places do not count as a pair.
bool PlayerDataUtility::GetExistSameMainCharacterIdUnit(int unitNo) {
  std::set<int> characters;
  return std::ranges::any_of(GetMainCardNo(unitNo), [&](int number) {
    return number && !characters.insert(FindPlayerCharacterId(number)).second;
  });
}
const MasterCard* PlayerDataUtility::GetFavoriteUnitMainCardMaster() {
  const int unitNo = Player().PlayerInfo.FavoriteUnitNo;
  const std::vector<int> numbers = GetMainCardNo(unitNo);
  // The empty test must come first, since a missing unit gives an empty list and numbers[0] would
  // then read out of range. Assert passes its condition back, so the failing case is reported and
  // also leaves here.
  if (!Assert(!numbers.empty() && numbers[0], "mainCardNo is not found (id={0})))", unitNo)) return nullptr;
  const int cardId = FindPlayerCardId(numbers[0]);
  return cardId ? MasterCardUtility::FetchMasterCard(cardId) : nullptr;
}

// ---- cards

int PlayerDataUtility::GetPlayerCardBoxSpace() {
  return std::max(Player().PlayerInfo.CardBoxSize - GetPlayerCardCount(), 0);
}
std::vector<int> PlayerDataUtility::GetPlayerCardNoList() { return Keys(Player().CardList, &Api::PlayerCard::CardNo); }
// Reports a miss through Assert. Code for which an unknown number is normal should search CardList
// directly, as GetCardParam does.
const Api::PlayerCard* PlayerDataUtility::FindPlayerCard(int cardNo) {
  const auto* card = Find(Player().CardList, &Api::PlayerCard::CardNo, cardNo);
  Assert(card, "Card no is not exist in player card list.(id:{0})", cardNo);
  return card;
}
int PlayerDataUtility::FindPlayerCardId(int cardNo) {
  const Api::PlayerCard* card = FindPlayerCard(cardNo);
  return card ? card->CardId : 0;
}
// An id of 0 means that the player has no such card, so the master table is not asked for it.
static const MasterCard* MasterOf(int cardNo) {
  const int cardId = PlayerDataUtility::FindPlayerCardId(cardNo);
  return cardId ? MasterCardUtility::FetchMasterCard(cardId) : nullptr;
}
int PlayerDataUtility::FindPlayerCharacterId(int cardNo) {
  const MasterCard* master = MasterOf(cardNo);
  return master ? master->CharacterId : 0;
}

// The sum over those cards that are there.
template <class ValueOf> static auto Sum(const std::vector<int>& cardNoList, ValueOf valueOf) {
  // The sum takes the type that valueOf returns, so fractions are not cut off while adding. The
  // call inside decltype is never run. A number without a card or master row adds nothing, and a
  // number listed twice is added twice.
  decltype(valueOf(Api::PlayerCard(), MasterCard())) sum = 0;
  for (const int number : cardNoList)
    if (const Api::PlayerCard* card = PlayerDataUtility::FindPlayerCard(number))
      if (const MasterCard* master = MasterCardUtility::FetchMasterCard(card->CardId)) sum += valueOf(*card, *master);
  return sum;
}
int PlayerDataUtility::GetMoneySellCard(const std::vector<int>& cardNoList) {
  return Sum(cardNoList, [](const Api::PlayerCard&, const MasterCard& master) {
    return MasterCardBaseUtility::FindSellMoney(master.CardRarity);
  });
}
// Unlike the selling price, which depends on rarity alone, the experience also depends on the
// level of each material card.
int PlayerDataUtility::GetExpMaterialCard(const std::vector<int>& cardNoList) {
  return Sum(cardNoList, [](const Api::PlayerCard& card, const MasterCard& master) {
    return MasterCardBaseUtility::FindMaterialExp(master.CardRarity, card.Level);
  });
}
float PlayerDataUtility::GetProbabilitySkillLevelUp(int baseRarity, int baseSkillLevel, int baseSkillId,
                                                    const std::vector<int>& cardNoList) {
  const float sum = Sum(cardNoList, [&](const Api::PlayerCard& card, const MasterCard& master) {
    return MasterCardBaseUtility::FindProbabilitySkillLevelUp(baseRarity, baseSkillLevel, baseSkillId,
                                                              master.CardRarity, card.SkillLevel);
  });
  // The chances of the single cards are added, not combined as independent events, so the sum can
  // pass 100 percent: 60 and 55 make 115, which becomes 100.
  return std::min(sum, 100.f);
}

PlayerDataUtility::CardParameters PlayerDataUtility::GetCardParam(const Api::PlayerCard& card, bool isMain,
                                                                  AttributeType musicType) {
  return MasterCardUtility::CardParameter(MasterCardUtility::FetchMasterCard(card.CardId), card.Level, isMain,
                                          card.LimitBreak, musicType);
}
// Uses the quiet search instead of FindPlayerCard, so an unknown number gives zeros without an
// Assert.
PlayerDataUtility::CardParameters PlayerDataUtility::GetCardParam(int cardNo, bool isMain, AttributeType musicType) {
  const auto* card = Find(Player().CardList, &Api::PlayerCard::CardNo, cardNo);
  return card ? GetCardParam(*card, isMain, musicType) : CardParameters{};
}
// Adds position by position into sum, so each parameter keeps its own total: 10 and 1 in the same
// position make 11. Empty places are skipped.
PlayerDataUtility::CardParameters PlayerDataUtility::GetCardParamList(const std::vector<int>& cardNoList, bool isMain,
                                                                      AttributeType musicType) {
  CardParameters sum{};
  for (const int number : cardNoList)
    if (number) std::ranges::transform(sum, GetCardParam(number, isMain, musicType), sum.begin(), std::plus());
  return sum;
}

// ---- evolving

PlayerDataUtility::EvolveMaterials PlayerDataUtility::FindMasterEvolveMaterialList(int cardRarity, int attribute) {
  EvolveMaterials materials;
  const MasterEvolveTable* row = MasterEvolveTableUtility::FindMasterEvolveTable(cardRarity, attribute);
  if (!row) return materials;
  // Puts the numbered columns of the row into an array, so that the loop can treat them alike and
  // column n lands in place n - 1.
  const std::pair<int, int> needed[] = {{row->MaterialId1, row->MaterialCount1},
                                        {row->MaterialId2, row->MaterialCount2},
                                        {row->MaterialId3, row->MaterialCount3},
                                        {row->MaterialId4, row->MaterialCount4}};
  // Places keep their position and are not closed up: counts 3, 0, 2, 0 fill places 0 and 2 and
  // leave 1 and 3 null. Testing the count first also avoids an Assert for the id of an unused
  // column.
  for (size_t i = 0; i < materials.size(); ++i)
    if (const auto [id, count] = needed[i]; count)
      if (const auto held = FindPlayerEvolveMaterial(id)) {
        // The copy is needed because UseCount is written next. Without it the requirement of one
        // card would be stored in the player's shared item.
        materials[i] = std::make_shared<ItemData>(*held);
        materials[i]->UseCount = count;
      }
  return materials;
}
PlayerDataUtility::EvolveMaterials PlayerDataUtility::FindMasterEvolveMaterialListByCardNo(int cardNo) {
  const MasterCard* master = MasterOf(cardNo);
  return master ? FindMasterEvolveMaterialList(master->CardRarity, master->Attribute) : EvolveMaterials();
}
// A card that the player does not have, or that has no master row, cannot evolve.
bool PlayerDataUtility::IsEnableEvolveCard(int cardNo) {
  const MasterCard* master = MasterOf(cardNo);
  return master && IsEnableEvolveCard(*master);
}
// Evolving needs a card that has not evolved yet, a target in AfterEvolveId and enough of the
// materials. The cheap tests run first and save the material lookup.
bool PlayerDataUtility::IsEnableEvolveCard(const MasterCard& card) {
  if (MasterCardUtility::AlreadyEvolve(card.CardRarity) || !card.AfterEvolveId) return false;
  // Having exactly the required number is enough: 5 held for 5 needed passes, 3 held for 5 fails.
  // Null places must be ruled out before Count is read.
  return std::ranges::none_of(FindMasterEvolveMaterialList(card.CardRarity, card.Attribute),
                              [](const auto& material) { return material && material->Count < material->UseCount; });
}

// ---- items

static ItemDataList Owned(const ItemDataList& all) {
  ItemDataList owned;
  std::ranges::copy_if(all, std::back_inserter(owned), [](const auto& item) { return item->Count != 0; });
  return owned;
}
// Overload for item lists, which reports a miss with the caller's own message and then returns
// null. It does not look at Count.
static std::shared_ptr<ItemData> Find(const ItemDataList& all, int itemId, const char* missing) {
  const auto found = std::ranges::find(all, itemId, [](const auto& item) { return item->ItemId; });
  return Assert(found != all.end(), missing, itemId) ? *found : nullptr;
}
ItemDataList PlayerDataUtility::GetStrengthenItemList() { return Owned(Player().StrengthenItemList()); }
ItemDataList PlayerDataUtility::GetMasterStrengthenItemListWithSort(bool descendingOrder) {
  ItemDataList items = GetStrengthenItemList();
  // The sort is ascending by key, and negating the key turns it round. Experience 100, 500, 300
  // gives 100, 300, 500 for true and 500, 300, 100 for false. Items of equal experience keep their
  // order because the sort is stable, and an item without a master row counts as 0.
  std::ranges::stable_sort(items, {}, [descendingOrder](const auto& item) {
    const auto* row = item->template Master<MasterStrengthenItem>();
    const int exp = row ? row->BaseExp : 0;
    return descendingOrder ? exp : -exp;
  });
  return items;
}
std::shared_ptr<ItemData> PlayerDataUtility::FindMasterStrengthenItem(int strengthenItemId) {
  return Find(Player().StrengthenItemList(), strengthenItemId, "strengthen item is not found (id={0})).");
}
ItemDataList PlayerDataUtility::GetPlayerEvolveMaterialList() { return Owned(Player().EvolveMaterialList()); }
std::shared_ptr<ItemData> PlayerDataUtility::FindPlayerEvolveMaterial(int materialId) {
  return Find(Player().EvolveMaterialList(), materialId, "該当のデータがセットされていません.(id:{0})");
}
ItemDataList PlayerDataUtility::GetCostumeList() { return Owned(Player().CostumeList()); }
std::shared_ptr<ItemData> PlayerDataUtility::FindCostume(int costumeId) {
  return Find(Player().CostumeList(), costumeId, "costume item is not found (id={0})).");
}

ItemDataList PlayerDataUtility::GetItemDataList(ItemBitFlg types, AttributeType attribute) {
  PlayerData& player = Player();
  ItemDataList items;
  // One filter for stored items and money alike, so money with an amount of 0 is left out as well.
  const auto add = [&](const std::shared_ptr<ItemData>& item) {
    // An empty flag set means all types. Otherwise one shared bit is enough: types 0b0101 accepts
    // an item with 0b0100 and rejects one with 0b0010.
    const bool isOfType =
        types == ItemBitFlg{} || int(types) & int(GameEnumUtility::ItemTypeConvToBitflg(item->ItemType));
    if (item->Count && isOfType && (attribute == AttributeType::NONE || item->Attribute() == attribute))
      items.push_back(item);
  };
  // Goes through pointers so that the lists are not copied. This order, followed by money, is the
  // order of the result.
  for (const ItemDataList* list :
       {&player.ItemList(), &player.StrengthenItemList(), &player.EvolveMaterialList(), &player.CostumeList()})
    std::ranges::for_each(*list, add);
  // Money is stored as plain numbers in PlayerInfo, so items are made for it on each call.
  // Changing them does not reach the player's data.
  add(std::make_shared<ItemData>(ItemType::PaidMoney, 1, player.PlayerInfo.PaidMoney));
  add(std::make_shared<ItemData>(ItemType::PaidMoneyFree, 1, player.PlayerInfo.PaidMoneyFree));
  add(std::make_shared<ItemData>(ItemType::SecondMoney, 1, player.PlayerInfo.ExchangePoint));
  return items;
}
ItemDataList PlayerDataUtility::GetItemDataList(ItemType type, AttributeType attribute) {
  return GetItemDataList(GameEnumUtility::ItemTypeConvToBitflg(type), attribute);
}
std::vector<int> PlayerDataUtility::GetItemIdList(ItemBitFlg types, AttributeType attribute) {
  std::vector<int> ids;
  for (const auto& item : GetItemDataList(types, attribute)) ids.push_back(item->ItemId);
  return ids;
}
std::vector<int> PlayerDataUtility::GetItemIdList(ItemType type, AttributeType attribute) {
  return GetItemIdList(GameEnumUtility::ItemTypeConvToBitflg(type), attribute);
}
// Compares ids without their types, so where two types share an id, the one that comes first in
// GetItemDataList wins. An id of 0 stands for no item and returns before the list is built.
std::shared_ptr<ItemData> PlayerDataUtility::FindItemData(int itemId) {
  if (!itemId) return nullptr;
  const ItemDataList items = GetItemDataList();
  const auto found = std::ranges::find(items, itemId, [](const auto& item) { return item->ItemId; });
  return found == items.end() ? nullptr : *found;
}

// ---- idols

const PlayerData::DummyPlayerCharacter* PlayerDataUtility::GetCharacterData(int characterId) {
  return Find(Player().CharacterList, &PlayerData::DummyPlayerCharacter::CharacterId, characterId);
}
std::vector<int> PlayerDataUtility::GetCharacterIdList() {
  return Keys(Player().CharacterList, &PlayerData::DummyPlayerCharacter::CharacterId);
}
std::vector<const MasterCostume*> PlayerDataUtility::GetCharacterCostumeList(int characterId) {
  const PlayerData::DummyPlayerCharacter* character = GetCharacterData(characterId);
  return character ? character->CostumeList() : std::vector<const MasterCostume*>();
}
// Prefers the stored relation and otherwise builds the default one from master data. The search
// goes from characterId to targetCharacterId only; the opposite direction is not tried. The result
// is a copy, so a default is not saved with the player.
Api::PlayerMemberRelation PlayerDataUtility::GetCharacterFriendship(int characterId, int targetCharacterId) {
  const auto& all = Player().CharacterFriendshipList;
  if (const auto hers = all.find(characterId); hers != all.end())
    if (const auto* held = Find(hers->second, &Api::PlayerMemberRelation::TargetCharacterId, targetCharacterId))
      return *held;
  Api::PlayerMemberRelation usual{.TargetCharacterId = targetCharacterId};
  // Two lookups in a row: the pair gives FriendshipDefaultNum, and this number selects the level
  // row. If that row has a TotalPoint of 300, the relation starts with 300 points. If either row
  // is missing, only TargetCharacterId is set.
  const auto* first = MasterFriendshipDefaultUtility::FetchMasterFriendshipDefault(characterId, targetCharacterId);
  const auto* level =
      first ? MasterFriendshipLevelUtility::FetchMasterFriendshipLevel(first->FriendshipDefaultNum) : nullptr;
  if (level) {
    usual.FriendshipLevel = level->FriendshipLevel;
    usual.Point = level->TotalPoint;
  }
  return usual;
}
std::vector<const MasterCharacter*> PlayerDataUtility::CreateCharacterDataListFromHasCard() {
  std::vector<const MasterCharacter*> characters;
  for (const Api::PlayerCard& card : Player().CardList) {
    const auto* master = MasterDataDatabase::FetchOne<&MasterCard::CardId>(card.CardId);
    const auto* character =
        master ? MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(master->CharacterId) : nullptr;
    // Compares addresses, not ids, which relies on FetchOne giving the same pointer for the same
    // row. Cards of characters 3, 5, 3 give 3, 5, in the order of the player's cards.
    if (character && std::ranges::find(characters, character) == characters.end()) characters.push_back(character);
  }
  return characters;
}
}  // namespace Live
