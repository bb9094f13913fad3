#include "game/data/session/player_data.h"

#include <algorithm>

#include "game/data/config/game_enum_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/tables/items.h"
#include "game/data/master/tables/materials.h"
#include "game/data/player/item_data.h"
#include "game/data/player/music_player_data.h"
#include "game/data/settings/flag_save_category.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
// ---- items

// An entry for each row of a table.
template <class Row, class TypeOf> static const ItemDataList& Seeded(ItemDataList& list, int Row::*id, TypeOf typeOf) {
  if (list.empty())
    for (const Row& row : MasterDataDatabase::FetchAll<Row>())
      list.push_back(std::make_shared<ItemData>(typeOf(row), row.*id, 0));
  return list;
}
const ItemDataList& PlayerData::StrengthenItemList() {
  return Seeded(strengthenItemList_, &MasterStrengthenItem::StrengthenItemId,
                [](const auto&) { return ItemType::Strengthen; });
}
const ItemDataList& PlayerData::EvolveMaterialList() {
  return Seeded(evolveMaterialList_, &MasterEvolveMaterial::EvolveMaterialId,
                [](const auto&) { return ItemType::EvolveMaterial; });
}
const ItemDataList& PlayerData::ItemList() {
  return Seeded(itemList_, &MasterItem::ItemId, [](const MasterItem& row) { return ItemType(row.ItemType); });
}
const ItemDataList& PlayerData::CostumeList() {
  if (!costumeList_.empty()) return costumeList_;
  Seeded(costumeList_, &MasterCostume::CostumeId, [](const auto&) { return ItemType::Costume; });
  std::ranges::stable_sort(costumeList_, {}, [](const auto& item) { return item->SortNum(); });
  return costumeList_;
}

template <class Record, class TypeOf>
static void Replace(ItemDataList& held, const std::vector<Record>& list, int Record::*id, TypeOf typeOf) {
  std::unordered_map<int, std::shared_ptr<ItemData>*> places;
  for (auto& item : held) places.try_emplace(item->ItemId, &item);
  for (const Record& record : list) {
    const auto place = places.find(record.*id);
    if (Assert(place != places.end(), "the master table lacks an item of the player"))
      *place->second = std::make_shared<ItemData>(typeOf(record.*id), record.*id, record.Count);
  }
}
void PlayerData::AddStrengthenItemList(const std::vector<Api::PlayerStrengthenItem>& list) {
  StrengthenItemList();
  Replace(strengthenItemList_, list, &Api::PlayerStrengthenItem::StrengthenItemId,
          [](int) { return ItemType::Strengthen; });
}
void PlayerData::AddEvolveMaterialList(const std::vector<Api::PlayerEvolveMaterial>& list) {
  EvolveMaterialList();
  Replace(evolveMaterialList_, list, &Api::PlayerEvolveMaterial::MaterialId,
          [](int) { return ItemType::EvolveMaterial; });
}
void PlayerData::AddItemList(const std::vector<Api::PlayerItem>& list) {
  ItemList();
  Replace(itemList_, list, &Api::PlayerItem::ItemId, GameEnumUtility::ConvItemIdToType);
}
void PlayerData::AddCostumeList(const std::vector<Api::PlayerCostumeList>& list) {
  CostumeList();
  Replace(costumeList_, list, &Api::PlayerCostumeList::CostumeId, [](int) { return ItemType::Costume; });
  for (const Api::PlayerCostumeList& costume : list)
    if (costume.Count) CollectionCostumeIdList.insert(costume.CostumeId);
}

// ---- songs

const Live::MusicPlayerDataList& PlayerData::MusicPlayerDataList() {
  if (musicPlayerDataList_.empty())
    musicPlayerDataList_ = MusicDataUtility::CreateMusicPlayerDataList(MasterDataDatabase::FetchAll<MasterLivePlay>());
  return musicPlayerDataList_;
}

// ---- idols

const MasterCharacter* PlayerData::DummyPlayerCharacter::Master() const {
  return MasterCharacterUtility::FetchMasterCharacter(CharacterId);
}
std::vector<const MasterCostume*> PlayerData::DummyPlayerCharacter::CostumeList() const {
  std::vector<const MasterCostume*> costumes;
  for (const int id : CostumeIdList)
    if (const MasterCostume* costume = MasterCostumeUtility::FetchMasterCostume(id)) costumes.push_back(costume);
  return costumes;
}
void PlayerData::DummyPlayerCharacter::AddCostumeList(const std::vector<int>& costumeIdList) {
  const size_t before = CostumeIdList.size();
  for (const int id : costumeIdList)
    if (id && std::ranges::find(CostumeIdList, id) == CostumeIdList.end() &&
        MasterCostumeUtility::FetchMasterCostume(id))
      CostumeIdList.push_back(id);
  if (CostumeIdList.size() == before) return;
  std::ranges::stable_sort(CostumeIdList, {}, [](int id) {
    const MasterCostume* costume = MasterDataDatabase::FetchOne<&MasterCostume::CostumeId>(id);
    return costume ? costume->CostumeSortNum : 0;
  });
}

void PlayerData::AddCharacter(int characterId, const std::vector<int>& costumeIdList, int wearCostumeId) {
  const MasterCharacter* const master = MasterCharacterUtility::FetchMasterCharacter(characterId);
  if (!master) return;
  CollectionCostumeIdList.insert(costumeIdList.begin(), costumeIdList.end());
  const auto held = std::ranges::find(CharacterList, characterId, &DummyPlayerCharacter::CharacterId);
  if (held != CharacterList.end()) {
    held->AddCostumeList(costumeIdList);
    if (wearCostumeId >= 0) held->WearCostumeId = wearCostumeId;
    return;
  }
  DummyPlayerCharacter character{characterId, wearCostumeId < 0 ? master->DefaultCostumeId : wearCostumeId, {}};
  character.AddCostumeList(costumeIdList);
  character.AddCostumeList({master->DefaultCostumeId});
  const auto sortNum = [](const DummyPlayerCharacter& other) {
    const auto* row = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(other.CharacterId);
    return row ? row->CharacterSortNum : -1;
  };
  CharacterList.insert(std::ranges::upper_bound(CharacterList, master->CharacterSortNum, {}, sortNum),
                       std::move(character));
  Release(FlagSaveCategoryConst::ReleasedMember, characterId, NewCharacterIdHash);
}
void PlayerData::AddCharacterList(const std::vector<Api::PlayerCharacter>& list) {
  for (const Api::PlayerCharacter& character : list)
    AddCharacter(character.CharacterId, character.CostumeIdList, character.WearCostumeId);
}
void PlayerData::AddCharacterList(const std::vector<Api::PlayerCharacterCostumeWear>& list) {
  for (const Api::PlayerCharacterCostumeWear& character : list)
    AddCharacter(character.CharacterId, {}, character.WearCostumeId);
}

void PlayerData::AddPlayerCharacterFriendship(const std::vector<Api::PlayerCharacterFriendship>& list) {
  for (const Api::PlayerCharacterFriendship& character : list) {
    const auto [held, isNew] = CharacterFriendshipList.try_emplace(character.CharacterId, character.FriendshipList);
    if (isNew) continue;
    for (const Api::PlayerMemberRelation& relation : character.FriendshipList) {
      const auto same =
          std::ranges::find(held->second, relation.TargetCharacterId, &Api::PlayerMemberRelation::TargetCharacterId);
      if (same == held->second.end()) held->second.push_back(relation);
      else *same = relation;
    }
  }
}

// ---- released songs, stories and features

void PlayerData::Release(const char* flagCategory, int id, std::set<int>& news) {
  auto& flags = LocalDataManager::Instance()->FlagSaveManager();
  if (flags.IsFlag(flagCategory, {id})) return;
  released_.emplace_back(flagCategory, id);
  if (flags.IsFlag("IsCameHomeScene", {true})) news.insert(id);
}
void PlayerData::SaveReleased() {
  const auto released = std::exchange(released_, {});
  if (released.empty()) return;
  const auto local = LocalDataManager::Instance();
  local->SaveWith([&] {
    for (const auto& [category, id] : released) local->FlagSaveManager().FlagOn(category, {id});
  });
}
}  // namespace Live
